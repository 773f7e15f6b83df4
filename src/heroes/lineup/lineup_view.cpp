#include "heroes/lineup/lineup_view.h"

#include "app/game_master.h"
#include "battle/chain/chain_attack_controller.h"
#include "core/tables/lang.h"
#include "data/player/account_events.h"
#include "data/player/hero_data.h"
#include "engine/data/json.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_3d_viewer.h"
#include "heroes/hero/hero_book_view.h"
#include "heroes/hero_face.h"
#include "heroes/hero_list_for_panel.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "heroes/lineup/hero_lineup_panel.h"
#include "lobby/ui_view_manager.h"
#include "modes/war_island/conquest/conquest_game_manager.h"

using namespace engine;

REGISTER(LineupView)

namespace {

LineupManager::KIND kindIn(const std::string& data) {
  LineupView::InitData init;
  const bool isUnreadable = bool(fromJson(data, init));
  return isUnreadable || init.LineupKind >= LineupManager::MAX ? LineupManager::WORLD : init.LineupKind;
}

// Whether the battle can start at once. World and conquest battles need a selected stage.
bool mayStart(LineupManager::KIND kind) {
  const GameMaster& master = *GameMaster::Instance();
  switch (kind) {
    case LineupManager::WORLD: return master.SelectedStageID != 0 && master.IsUnlockStage(master.SelectedStageID);
    case LineupManager::CONQUEST:
      return ConquestGameManager::Instance()->LimitTime() > 0 && ConquestGameManager::Instance()->SelectStageId != 0;
    default: return true;
  }
}

}  // namespace

std::string LineupView::BuildInitData(LineupManager::KIND kind) { return toJson(InitData{kind}, {.names = true}); }

void LineupView::onCreated() {
  HeroViewer->ChangeForLineup();
  object().get<UIView>()->InitAction = [this](const std::string& data) { InitAction(data); };
  listen(HeroListForPanel::OnChangeSelectedHeroEvent, &LineupView::OnChangeSelectedHeroEvent);
  listen(HeroListForPanel::OnDoubleClickHeroEvent, &LineupView::OnDoubleClickHeroEvent);
  listen(AccountEvents::lineupChanged, &LineupView::lineupChanged);
}

void LineupView::InitAction(const std::string& data) {
  const LineupManager::KIND kind = kindIn(data);
  if (kind != lineupKind) lineupSelectedMemberIndex.reset();
  lineupKind = kind;
  if (chainAttackController->object().active()) OpenChainAttackSetting();
  fillPanel();
  LineupPanel->CloseFormationList();
  showSelectedSlot();
  const bool isReady = mayStart(lineupKind);
  BattleStartButton->setInteractable(isReady);
  BattleStartButton->object().get<Text>()->setText(Lang::MSG(isReady ? "START" : "WORLD_CHOOSE_STAGE"));
}

// If the selected slot has a hero, shows the last viewed hero again, or the slot's own if that one has been combined
// since. Otherwise selects an empty slot, or the first one.
void LineupView::showSelectedSlot() {
  const SharedRef<HeroData> hero = heroInSlot(), shown = HeroViewer->LastUpdateHeroData;
  if (!hero) return LineupPanel->SelectEmptySlot(true);
  if (shown && !shown->IsOwn) return slotPressed(hero, *lineupSelectedMemberIndex);
  HeroViewer->SetData(nullptr);
}

void LineupView::fillPanel() {
  LineupPanel->SetData(
      lineupKind, [this](const SharedRef<HeroData>& hero, int slot) { slotPressed(hero, slot); },
      [this](const std::string& notice) { SetNoticeText(notice); });
}

void LineupView::lineupChanged() {
  if (!activeAndEnabled()) return;
  fillPanel();
  SetNoticeText("");
  if (chainAttackController->object().active()) OpenChainAttackSetting();
}
void LineupView::SetNoticeText(const std::string& notice) {
  if (!notice.empty()) return chainAttackController->SetNoticeTextForFormation(notice);
  chainAttackController->SetNoticeText(LineupManager::Instance()->GetChainAttack(lineupKind));
}

SharedRef<HeroData> LineupView::heroInSlot() const {
  if (!lineupSelectedMemberIndex) return nullptr;
  return LineupManager::Instance()->GetLineup(lineupKind, *lineupSelectedMemberIndex);
}

// Selects the slot's hero in the list. A face that is selected already must not be pressed again: that would change the
// line-up.
void LineupView::slotPressed(const SharedRef<HeroData>& hero, int slot) {
  lineupSelectedMemberIndex = slot;
  const Ref<HeroFace> selectedFace = HeroList->SelectedHeroFace;
  const bool isStillOwned = selectedFace && selectedFace->heroData()->IsOwn;  // the hero may have been combined since
  if (!isStillOwned || (hero && hero != selectedFace->heroData())) return HeroList->SelectHeroFromData(hero);
  HeroViewer->SetData(nullptr);
}

// Ignores other lists: while this screen fades out, the list of the next one sends the same event.
void LineupView::OnChangeSelectedHeroEvent(const Ref<HeroFace>& hero_face) {
  if (hero_face != HeroList->SelectedHeroFace) return;
  HeroViewer->SetData(hero_face->heroData());
  LineupPanel->CloseFormationList();
  chainAttackController->TurnOff();
}

void LineupView::OnDoubleClickHeroEvent() {
  if (UIViewManager::Instance()->NowView() != View::lineup || !HeroList->SelectedHeroFace) return;
  if (LineupPanel->FormationList->active()) return LineupPanel->CloseFormationList();
  const SharedRef<HeroData> present = heroInSlot(), next = HeroList->SelectedHeroFace->heroData();
  if (!lineupSelectedMemberIndex || present == next) return;
  chainAttackController->TurnOff();
  const auto changed = whileAlive([this] { LineupPanel->SelectEmptySlot(false); });
  LineupManager::Instance()->SetLineup(lineupKind, *lineupSelectedMemberIndex, present ? present->ID() : 0, next->ID(),
                                       changed);
}

// Shows the settings of the chain attack in place of the viewer.
void LineupView::OpenChainAttackSetting() {
  HeroViewer->object().setLocalScale(Vec3(0));
  HeroViewer->TurnActivePlace(false);
  chainAttackController->object().setActive(true);
  chainAttackController->SetChainAttackSet(lineupKind, [this] { CloseChainAttackSetting(); });
}

void LineupView::CloseChainAttackSetting() {
  HeroViewer->object().setLocalScale(Vec3(1));
  HeroViewer->TurnActivePlace(true);
  chainAttackController->object().setActive(false);
}

void LineupView::OnClickChainAttackSetting() {
  chainAttackController->object().active() ? chainAttackController->TurnOff() : OpenChainAttackSetting();
}

// Opens the hero screen with the viewer's hero, who may not be in the line-up yet.
void LineupView::OnClickToUpgrade() {
  if (const SharedRef<HeroData> hero = HeroViewer->LastUpdateHeroData; hero && hero->IsOwn)
    UIViewManager::Instance()->PushView(View::hero, HeroBookView::BuildInitData(hero->ID(), lineupKind, false));
}

void LineupView::OnClickBattleStart() {
  if (!HeroLineupController::checkBattlesLeft(lineupKind)) return;
  GameMaster::Instance()->BattleStart(lineupKind);
  chainAttackController->TurnOff();
}
