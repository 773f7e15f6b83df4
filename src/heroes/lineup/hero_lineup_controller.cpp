#include "heroes/lineup/hero_lineup_controller.h"

#include <algorithm>

#include "app/game_master.h"
#include "community/ranking/ranking_popup_manager.h"
#include "core/base/id_list.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/popup_message.h"
#include "core/ui/widgets/hold_to_repeat.h"
#include "data/player/account_events.h"
#include "data/player/follow_account.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_data_script.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "heroes/lineup/lineup_view.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "modes/campaign/drops/drop_item_popup_manager.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using FaceKeys = HeroLineupController::FaceKeys;

REGISTER(HeroLineupController)

namespace {

constexpr std::size_t faces = LineupManager::MEMBEM_MAX;
constexpr int enemyIds = 10;  // ids of a stage's enemies in the table of units, from StageDataScript::HeroID on
// Seconds from the press to the battle, and until presses work again.
constexpr float startDelay = 1, startShield = 2;

// Fills the row in reverse, as its faces are placed from the right.
void showFaces(const SceneObject& row, FaceKeys keys) {
  keys.resize(faces);
  for (std::size_t i = 0; i < faces; ++i)
    row.child(int(faces - 1 - i))->get<Image>()->setSprite(HeroFace::GET_FACE_SPRITE(keys[i]));
}

bool isCountedByDay(LineupManager::KIND kind) { return kind >= LineupManager::WORLD && kind <= LineupManager::SUMMON; }

// Whether the day isn't over yet; if it is, informs the player. A tutorial goes on in any case. After a battle there is
// no TopPanel: the result screen checks the day.
bool checkDay() {
  return !TopPanel::Instance || TutorialManager::Instance()->isPlayTutorial() ||
         TopPanel::Instance->CheckStandardTime(true);
}

void popUp(SceneObject& preview) {
  preview.setActive(true);
  preview.get<Animator>()->setTrigger("On");
}

template <class Request>
void showRanking(RankingPopupManager::RANKING_KIND kind) {
  Request::Request([kind](const Request& reply) {
    if (reply.IsSucceed()) RankingPopupManager::SetRankingList(kind, reply.c_s_r);
  });
}

}  // namespace

void HeroLineupController::onCreated() {
  StartButtonText->setText(Lang::MSG("START"));
  listen(AccountEvents::lineupChanged, &HeroLineupController::showLineup);
  followAccount(*this, &HeroLineupController::showCount);  // a new day allows more battles
}

void HeroLineupController::onEnabled() {
  showLineup();
  showCount();
  StartEffect->setActive(false);
}

void HeroLineupController::SetData(LineupManager::KIND lineup_kind) {
  lineupKind = lineup_kind;
  DropItemButton->object().setActive(lineupKind != LineupManager::FRIENDLY && lineupKind < LineupManager::MAX);
  RankingInfoButton->setActive(lineupKind == LineupManager::DEFENCE || lineupKind == LineupManager::SUMMON);
  showLineup();
  showCount();
}

// ---- The player's side

void HeroLineupController::showLineup() {
  FaceKeys keys;
  if (lineupKind < LineupManager::MAX)
    for (const auto& hero : LineupManager::Instance()->GetLineup(lineupKind, false))
      keys.push_back(hero ? hero->GetFace() : "");
  showFaces(*LineupButton, keys);
}

void HeroLineupController::OnClickLineupButton() {
  UIViewManager::Instance()->PushView(View::lineup, LineupView::BuildInitData(lineupKind));
}

// ---- The enemy's side

void HeroLineupController::SetEnemyForStage(TableRow<StageDataScript> stage_data) {
  stageDataScript = std::move(stage_data);
  const bool mayRepeat = UserData::Instance()->IsCompletedStage(stageDataScript->ID);
  BattlePlusButton->setActive(mayRepeat);
  BattleMinusButton->setActive(mayRepeat);
  if (mayRepeat) BattlePanel->setTrigger("PlusMinus");

  GameMaster::Instance()->SetSelectedStage(stageDataScript->ID);
  GameMaster::Instance()->DecRetry();
  for (const GameObject& button : {BattlePlusButton, BattleMinusButton}) button->get<HoldToRepeat>()->stop();
  showCount();
  showLinkUnit(stageDataScript->LinkUnit);
  showEnemies(GetWorldEnemys(*stageDataScript));
}

FaceKeys HeroLineupController::GetWorldEnemys(const StageDataScript& stage_data) {
  FaceKeys models{HeroFace::keyOf(stage_data.HeroID)};
  for (int i = 1; i < enemyIds; ++i) {
    const TableRow<StageUnitScript> unit = StageUnitScript::GET(stage_data.HeroID + i);
    if (!unit) break;
    if (std::ranges::count(models, unit->prefab) == 0) models.push_back(unit->prefab);
  }
  models.resize(faces);
  return models;
}

void HeroLineupController::showLinkUnit(int unit_id) {
  if (unit_id < 1) return LinkUnitFace->setActive(false);
  popUp(*LinkUnitFace);
  LinkUnitFace->get<Image>()->setSprite(HeroFace::GET_FACE_SPRITE(HeroFace::keyOf(unit_id)));
}

void HeroLineupController::showEnemies(const FaceKeys& keys) {
  popUp(*EnemyLineupButton);
  showFaces(*EnemyLineupButton, keys);
}

void HeroLineupController::SetRestHeroForLeague(const std::string& rest_hero) {
  FaceKeys keys;
  if (const Ids ids = splitPlaces(rest_hero); ids.size() == faces) {
    RestHeroes.clear();
    for (const int id : ids) {
      const TableRow<StageUnitScript> unit = StageUnitScript::GET(id);
      keys.push_back(HeroFace::keyOf(id));
      RestHeroes.push_back(unit ? unit->name : "");
    }
  }
  showEnemies(keys);
  for (const char* name : {"Desc", "RestHeroButton"})
    if (const GameObject part = EnemyLineupButton->find(name)) part->setActive(true);
}

void HeroLineupController::OnClickLeagueRestHero() {
  RestHeroes.resize(faces);
  TutorialManager::Instance()->goGuideTutorialSort(TutorialScript::SORT::GUIDE_LEAGUE_REST_HERO, RestHeroes);
}

void HeroLineupController::SetEnemyClanFriendly(const Ids& lineup, const Ids& skin_lineup) {
  if (lineup.empty()) return popUp(*EnemyLineupButton);
  FaceKeys keys;
  for (std::size_t i = 0; i < lineup.size(); ++i)
    keys.push_back(HeroFace::keyOf(lineup[i], i < skin_lineup.size() ? skin_lineup[i] : 0));
  showEnemies(keys);
}

// ---- Drops and rankings

void HeroLineupController::OnClickDropInfo() {
  switch (lineupKind) {
    case LineupManager::WORLD:
      if (stageDataScript) DropItemPopupManager::SetWorldDropPopup(*stageDataScript);
      return;
    case LineupManager::LEAGUE: return DropItemPopupManager::SetLeagueDropPopup();
    case LineupManager::DEFENCE: return DropItemPopupManager::SetDefenceDropPopup();
    case LineupManager::SUMMON: return DropItemPopupManager::SetSummonDropPopup();
    case LineupManager::CONQUEST: return DropItemPopupManager::SetConquestDropPopup();
    default: return;
  }
}

// Hides the list of drops, also when another page of the same view opens: the island's pages share the list.
void HeroLineupController::onDisabled() { DropItemPopupManager::hide(); }

void HeroLineupController::RefreshDropInfo() {
  if (lineupKind == LineupManager::WORLD && DropItemPopupManager::isShown()) OnClickDropInfo();
}

void HeroLineupController::OnClickRankingInfo() {
  if (lineupKind == LineupManager::SUMMON) showRanking<SummonMain>(RankingPopupManager::DEFAULT);
  if (lineupKind == LineupManager::DEFENCE) showRanking<DefenceMain>(RankingPopupManager::DEFENCE);
}

// ---- Battles in a row

void HeroLineupController::OnClickBattlePlusButton() {
  if (!isButtonInteractable()) return;
  GameMaster::Instance()->IncRetry(lineupKind);
  showCount();
  SoundManager::instance()->PlayUISound(SoundManager::button_normal);
}

void HeroLineupController::OnClickBattleMinusButton() {
  if (!isButtonInteractable()) return;
  GameMaster::Instance()->DecRetry(lineupKind);
  showCount();
  SoundManager::instance()->PlayUISound(SoundManager::button_normal);
}

void HeroLineupController::showCount() {
  const GameMaster& master = *GameMaster::Instance();
  BattleCountText->setText(std::to_string(master.GetRetryCount(lineupKind) + 1));
  BattleMinusButton->get<Button>()->setInteractable(master.GetRetryCount(lineupKind) > 0);
  BattlePlusButton->get<Button>()->setInteractable(master.canIncRetry(lineupKind));
}

// ---- Start

bool HeroLineupController::isButtonInteractable() const { return startButton->interactable(); }

void HeroLineupController::SetStartButtonEnabled(bool enabled) {
  startButton->setInteractable(enabled);
  BattleCountText->object().setActive(enabled);
}

void HeroLineupController::SetButtonEnabledForWorld(bool enabled) {
  SetStartButtonEnabled(enabled);
  DropItemButton->setInteractable(enabled);
  if (enabled) return;
  for (const GameObject& part : {EnemyLineupButton, LinkUnitFace, BattlePlusButton, BattleMinusButton})
    part->setActive(false);
}

bool HeroLineupController::checkBattlesLeft(LineupManager::KIND kind) {
  if (kind == LineupManager::CONQUEST && ConquestGameManager::Instance()->LimitTime() <= 0) {
    PopupMessage::MSG_WARNING({}, Lang::MSG("CONQUEST_TIME_UP"));
    return false;
  }
  if (isCountedByDay(kind) && !checkDay()) return false;
  const UserRecord& record = *UserRecord::Instance();
  const bool usedUp = (kind == LineupManager::SUMMON && record.IsMaxDailySummon()) ||
                      (kind == LineupManager::DEFENCE && record.IsMaxDailyDefence());
  if (usedUp) PopupMessage::MSG({}, "", Lang::MSG("DONT_FELLOWSHIP"));
  return !usedUp;
}

void HeroLineupController::OnClickBattleButton() {
  if (isButtonInteractable() && checkBattlesLeft(lineupKind)) start(startBattle());
}

Sequence HeroLineupController::startBattle() {
  IgnoreClicks::ON(*this, startShield);
  StartEffect->setActive(true);
  BattlePanel->setTrigger("Start");
  SoundManager::instance()->PlayUISound(SoundManager::battle_start);
  co_await seconds(startDelay);
  StartEffect->setActive(false);
  GameMaster::Instance()->BattleStart(lineupKind);
}
