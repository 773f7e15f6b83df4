#include "heroes/hero/hero_book_view.h"

#include <algorithm>

#include "battle/hud/skill_panel.h"
#include "community/book/book_view.h"
#include "core/tables/lang.h"
#include "core/ui/tab_bar.h"
#include "core/ui/zq_color.h"
#include "data/player/account_events.h"
#include "data/player/hero_data.h"
#include "data/player/hero_requests.h"
#include "data/records/record_manager.h"
#include "data/tables/item_script.h"
#include "engine/base/format.h"
#include "engine/data/json.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_3d_viewer.h"
#include "heroes/hero/hero_scan_panel.h"
#include "heroes/hero/hero_skill_panel.h"
#include "heroes/hero/hero_slots.h"
#include "heroes/hero/hero_texts.h"
#include "heroes/hero/hero_upgrade_panel.h"
#include "heroes/hero_face.h"
#include "heroes/hero_list_for_panel.h"
#include "heroes/inventory/mod_view.h"
#include "lobby/ui_view_manager.h"

using namespace engine;
using Skill = HeroSkillPanel::Skill;

REGISTER(HeroBookView)

namespace {

constexpr Color noSpray{1, 1, 1, 0.15f};

bool hasBetterNewItem(const HeroData& hero) {
  const TableRow<ItemScript> usual = hero.Item ? hero.Item : ItemScript::GET(hero.UNIT_SCRIPT->default_item);
  if (!usual) return false;
  return std::ranges::any_of(ItemScript::GET_DIVISIONS(usual->GetDivision(), false), [&](int id) {
    const TableRow<ItemScript> item = ItemScript::GET(id);
    return item->KindID == usual->KindID && item->Rank > usual->Rank &&
           RecordManager::Instance()->IsNewItem(RecordManager::Kind::Item, id);
  });
}

HeroData plannedFor(HeroData hero, int rank, int tech) {
  hero.Rank = rank;
  hero.Tech = tech;
  hero.updateAbility();
  return hero;
}

}  // namespace

std::string HeroBookView::BuildInitData(int heroId, LineupManager::KIND kind, bool fromLobby) {
  return toJson(InitData{heroId, kind, fromLobby}, {.names = true});
}

void HeroBookView::onCreated() {
  object().get<UIView>()->InitAction = [this](const std::string& data) { InitAction(data); };
  listen(HeroListForPanel::OnChangeSelectedHeroEvent, &HeroBookView::heroSelected);
  listen(HeroListForPanel::OnDoubleClickHeroEvent, &HeroBookView::refreshWithModel);
  listen(HeroListForPanel::OnChangeLineupEvent, &HeroBookView::lineupChanged);
  listen(HeroScanPanel::OnChangeHeroData, &HeroBookView::refreshWithModel);
  listen(Hero3DViewer::OnEndUpgradeEffectEvent, &HeroBookView::upgradeEnded);
  AbilityTitles->setText(StageUnitScript::GET_BASIC_ABILITY_TITLES());
  for (int slot = 0; const GameObject& lock : ModLocks)
    lock->getInChildren<Text>()->setText(format(Lang::MSG("HERO_MOD_CONDITION"), slot++ * REQ_MOD_TECH));
  InfoButtons->select(mainTab);
}

// Saves the locks of sprays, which are set on this screen.
void HeroBookView::onDisabled() {
  if (!quitting()) RecordManager::Instance()->SaveData(RecordData::Lock);
}

// ---- Opening

void HeroBookView::InitAction(const std::string& data) {
  InitData init;
  const bool asksForNobody = data.empty() || fromJson(data, init) || init.MainToHero;
  asksForNobody ? showLastHero() : showHero(init);
  if (activeSubPanel) return activeSubPanel->open();
  MenusPanel->open();
  SlotsPanel->open();
}

// Shows the last hero again, or the first of the list if there is none or it has been combined since.
void HeroBookView::showLastHero() {
  if (!LastUpdateHeroData || !LastUpdateHeroData->IsOwn) return HeroList->SelectHeroFromData(nullptr);
  refreshWithModel();
}

void HeroBookView::showHero(const InitData& init) {
  const SharedRef<HeroData> hero = HeroData::GET(init.HeroID);
  HeroList->SelectHeroFromData(hero && hero->IsOwn ? hero : nullptr);
  if (init.HeroID == 0 || init.LineupKind < 0 || init.LineupKind >= LineupManager::MAX) return;
  OnClickMenuUpgrade();
  HeroList->OnClickLineup(init.LineupKind);
}

// Ignores other lists: while this screen fades out, the list of the next one sends the same event.
void HeroBookView::heroSelected(const Ref<HeroFace>& face) {
  if (face != HeroList->SelectedHeroFace) return;
  LastUpdateHeroData = face->heroData();
  ContentsDesc->setText("");  // until the records arrive
  refreshWithModel();
}

void HeroBookView::upgradeEnded(const SharedRef<HeroData>& hero, bool succeed) {
  if (!succeed || hero != LastUpdateHeroData) return;
  refresh();
  setScanPanel();
}

// ---- Showing the hero

void HeroBookView::refreshWithModel() {
  if (!LastUpdateHeroData) return;
  HeroViewer->SetData(LastUpdateHeroData);
  setScanPanel();
  refresh();
}

void HeroBookView::refresh() {
  if (!LastUpdateHeroData) return;
  const HeroData& hero = *LastUpdateHeroData;
  SkillPanel->SetData(LastUpdateHeroData);
  SkillPanel->UpdateData();
  if (InfoButtons->selected() == contentsTab) OnClickContentsPanel();
  SetValues(hero.Rank, hero.Tech);
  if (activeSubPanel) activeSubPanel->heroShown();
  showSlots();
  const bool overclocks = HeroUpgradePanel::isFullyUpgraded(hero);
  UpgradeImage->setSprite(overclocks ? UpgradeOverclock : UpgradeNormal);
  UpgradeText->setText(Lang::MSG(overclocks ? "OVERCLOCK" : "UPGRADE"));
}

void HeroBookView::showSlots() {
  const HeroData& hero = *LastUpdateHeroData;
  Slots->SetData(hero);
  for (int slot = 0; const GameObject& lock : ModLocks) lock->setActive(!IsModSlotOpen(slot++, hero.Tech));
  ItemSlotNew->setActive(hasBetterNewItem(hero));
  ChangeSkinSlotColor();
  ChangeSpraySlotColor();
}

void HeroBookView::ChangeSkinSlotColor() {
  InfoTitles->setText(LastUpdateHeroData->GetName());
  SkinSlotRank->setColor(UIDefine::GET_RANK_COLOR(LastUpdateHeroData->GetSkinRank()));
  SkinSlotFace->setSprite(HeroFace::GET_FACE_SPRITE(LastUpdateHeroData->GetFace()));
}

void HeroBookView::ChangeSpraySlotColor() {
  SpraySlotRank->setColor(UIDefine::GET_RANK_COLOR(LastUpdateHeroData->GetSprayRank()));
  SpraySlotColor->setColor(LastUpdateHeroData->GetSprayID() == 0 ? noSpray : LastUpdateHeroData->GetSpray());
}

void HeroBookView::setScanPanel() {
  if (!LastUpdateHeroData) return;
  const bool isAlone = HeroList->ButtonsForDefault->active();
  const LineupManager::KIND kind = HeroList->GetSortLineup();
  const LineupManager::Heroes heroes =
      isAlone ? LineupManager::Heroes{LastUpdateHeroData} : LineupManager::Instance()->GetLineup(kind, true);
  const bool isShown = !heroes.empty() && std::ranges::all_of(heroes, [](const auto& hero) {
    return hero && HeroUpgradePanel::isFullyUpgraded(*hero);
  });
  if (isShown) ScanPanel->SetData(isAlone ? HeroScanPanel::noLineup : int(kind), LastUpdateHeroData->ID());
  ScanPanel->object().setActive(isShown);
}

void HeroBookView::SetValues(int rank, int tech) {
  const bool upgrading = UpgradePanel->object().active();
  InfoTitles->setText(LastUpdateHeroData->GetName());
  updateAbility(rank, tech, upgrading);
  updateSkill(rank);
  for (const Tab tab : {mainTab, abilityTab, skillTab, contentsTab})
    InfoButtons->tab(tab)->get<Button>()->setInteractable(!upgrading);
}

void HeroBookView::updateAbility(int rank, int tech, bool upgrading) {
  HeroViewer->UpdateRankTechText(rank, tech);
  const HeroData planned = plannedFor(*LastUpdateHeroData, rank, tech);
  HeroViewer->UpdatePower(planned.Power);
  AbilityValues->setText(basicValuesText(planned, upgrading));
  AbilityDesc->setText(abilityText(*LastUpdateHeroData, rank, tech, upgrading));
  AbilityPanel->content()->setAnchoredPosition(Vec2(0));
}

void HeroBookView::updateSkill(int rank) {
  for (const Skill which : {Skill::passive, Skill::fixed, Skill::additional1, Skill::additional2}) {
    const HeroSkill& skill = HeroSkillPanel::skillOf(*LastUpdateHeroData, which);
    const GameObject& container = SkillContainers.at(which);
    ::SkillPanel& cell = *container->getInChildren<::SkillPanel>();
    cell.SetData(skill, false);
    const bool isUsed = which < Skill::additional1 || &skill == &LastUpdateHeroData->GetSelectedSkill();
    const int learntAt = HeroSkillPanel::rankFor(which);
    if (rank < learntAt)
      cell.SetLock();
    else if (isUsed)
      cell.SetUnlock();
    else
      cell.SetDisable();
    const bool mayBeChosen = LastUpdateHeroData->Rank >= learntAt && !isUsed;
    const std::string hint = mayBeChosen ? format("\n<size=14>{0}</size>", Lang::MSG("HERO_SKILL_UNUSED")) : "";
    container->find("Name")->get<Text>()->setText(skill.GetSkillNameWithBattlePoint() + hint);
  }
}

// ---- Tabs

void HeroBookView::OnClickTab(int tab) {
  switch (tab) {
    case mainTab: return OnClickMainPanel();
    case abilityTab: return OnClickAbilityPanel();
    case skillTab: return OnClickSkillPanel(true);
    default: return OnClickContentsPanel();
  }
}

void HeroBookView::OnClickMainPanel() {
  if (InfoButtons->selected() == mainTab) return;
  InfoButtons->select(mainTab);
  refresh();
}

void HeroBookView::OnClickAbilityPanel() { InfoButtons->select(abilityTab); }

void HeroBookView::OnClickSkillPanel(bool defaultView) {
  if (InfoButtons->selected() == skillTab) return;
  InfoButtons->select(skillTab);
  if (defaultView) SkillPanel->OnClickPassiveSkillButton();
}

void HeroBookView::OnClickSkillContainer(int skill) {
  OnClickSkillPanel(false);
  SkillPanel->pick(Skill(skill));
}

void HeroBookView::OnClickContentsPanel() {
  InfoButtons->select(contentsTab);
  HeroRecord::Request(whileAlive([this] {
    if (!LastUpdateHeroData) return;
    const std::string title = ZQColor::SetColorHtml(ZQColor::YELLOW, Lang::MSG("BOOK_RECORD"));
    ContentsDesc->setText(title + "\n\n" + LastUpdateHeroData->GetRecordText());
  }));
}

// ---- Panels

void HeroBookView::openSubPanel(const Ref<HeroSubPanel>& panel) {
  if (!LastUpdateHeroData) return;
  const Ref<HeroSubPanel> other = std::exchange(activeSubPanel, panel);
  if (other && other != panel) other->closeAtOnce();
  panel->Show();
  MenusPanel->close();
  SlotsPanel->close();
}

void HeroBookView::CloseSubPanel(const HeroSubPanel& closed) {
  refresh();
  if (activeSubPanel.get() != &closed) return;
  activeSubPanel = nullptr;
  MenusPanel->open();
  SlotsPanel->open();
}

void HeroBookView::InitForTutorial() {
  if (activeSubPanel) activeSubPanel->OnClickCancel();
  InfoButtons->select(mainTab);
}

// ---- Other screens. On return this screen shows the same hero, however it was opened.

void HeroBookView::OnClickModSlot(int index) {
  if (!LastUpdateHeroData || !IsModSlotOpen(index, LastUpdateHeroData->Tech)) return;
  UIViewManager::Instance()->SaveDataPushView("", View::mod, ModView::BuildInitData(LastUpdateHeroData->ID(), index));
}

void HeroBookView::OnClickItemSlot() {
  if (!LastUpdateHeroData) return;
  UIViewManager::Instance()->SaveDataPushView("", View::item, std::to_string(LastUpdateHeroData->ID()));
}

void HeroBookView::OnClickHeroTalk() {
  if (!LastUpdateHeroData) return;
  UIViewManager::Instance()->SaveDataPushView("", View::book,
                                              BookView::BuildInitData(LastUpdateHeroData->ID(), false, 0));
}
