#include "modes/campaign/world/world_view.h"

#include "app/game_master.h"
#include "core/ui/fade.h"
#include "data/player/follow_account.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/tables/stage_data_script.h"
#include "engine/ui/scroll_view.h"
#include "engine/view/material.h"
#include "events/event_record.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "modes/campaign/drops/drop_item_popup_manager.h"
#include "modes/campaign/exploration/world_exploration_info.h"
#include "modes/campaign/world/event_stage.h"
#include "modes/campaign/world/world_mission_info.h"
#include "modes/campaign/world/world_stage.h"
#include "modes/campaign/world/world_stage_info.h"
#include "tutorial/guides.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(WorldView)

namespace {

constexpr float mapMoveTime = 0.5f;  // seconds, to a neighbouring stage
constexpr float joeLeavingTime = 0.4f;
// Longest delay in seconds until the exploration marks on the map are updated again. It is short because delays use the
// game's clock, which stops while the device sleeps; explorations go on.
constexpr float longestMarkDelay = 30;
// Index of the visible ship for each half of a day, from the first of the month on.
constexpr std::array treasureShips{2, 0, 3, 1, 3, 1, 2, 0, 3, 0, 1, 2, 0, 3, 2, 1, 3, 0, 2, 1, 2};

void queueEarnedTutorials() {
  const UserData& user = *UserData::Instance();
  const std::pair<Tutorial, bool> earned[] = {
      {Tutorial::WORLD_PLAY_1, user.IsCompletedStage(1) && !user.IsRewardStageSuperball(1)},
      {Tutorial::FIRST_JOE2, user.IsCompletedStage(2) && hasSeen(Tutorial::FIRST_JOE)},
      {Tutorial::WORLD_PLAY_3, user.IsCompletedStage(3) && hasSeen(Tutorial::FIRST_WARISLAND)},
      {Tutorial::WORLD_PLAY_100, user.IsCompletedStage()},
  };
  for (const auto& [tutorial, isEarned] : earned)
    if (isEarned && !hasSeen(tutorial)) TutorialManager::Instance()->CheckEventTutorial(tutorial);
}

}  // namespace

void WorldView::onCreated() {
  listen(WorldStageInfo::OnChangeNext, &WorldView::OnClickNext);
  listen(WorldStageInfo::OnChangePrev, &WorldView::OnClickPrev);
  listen(WorldStageInfo::OnClose, &WorldView::CloseStageInfo);
  listen(WorldStageInfo::OnChangeInfo, &WorldView::onChangeInfo);
  listen(EventStage::OnClickEventStage, &WorldView::OnClickEventStage);
  listen(EventStage::OnChangeMission, &WorldView::updateEvent);
  listen(WorldMissionInfo::OnChangeMission, &WorldView::updateEvent);
  listen(WorldMissionInfo::OnClose, &WorldView::CloseMissionInfo);
  listen(WorldExplorationInfo::OnClose, &WorldView::showMapEffects);
  followAccount(*this, &WorldView::showProgress);

  stageDataScripts = StageDataScript::GET_LIST();
  stageDataScripts.resize(std::min(stageDataScripts.size(), WorldStages.size()));
  heroLineupController->SetData(LineupManager::WORLD);
  const int selected = positionOf(GameMaster::Instance()->SelectedStageID);
  if (selected >= 0 && !TutorialManager::Instance()->isPlayTutorial())
    MapScroll->setHorizontal(mapPositionOf(selected));
}

void WorldView::onEnabled() {
  showDecorations();
  showStages();
  start(checkEventTutorial());
  if (!TutorialManager::Instance()->isPlayTutorial()) OnClickStageId(GameMaster::Instance()->SelectedStageID);
  if (!worldStageInfo->isOpen()) heroLineupController->SetButtonEnabledForWorld(false);
}

void WorldView::showStages() {
  for (const TableRow<StageDataScript>& stage : stageDataScripts) updateStage(stage->ID);
  updateEvent();
  worldMissionInfo->refresh();
}

// If the stage in the panel was unlocked in the meantime, selects it again, so that its battle can start.
void WorldView::showProgress() {
  showStages();
  if (!worldStageInfo->isOpen()) return;
  const TableRow<StageDataScript>& chosen = stageDataScripts[std::size_t(nowIndex)];
  const bool isOpened = worldStageInfo->LockDesc->active() && GameMaster::Instance()->IsUnlockStage(chosen->ID);
  if (isOpened) return OnClickStage(nowIndex);
  worldStageInfo->SelectStage(chosen);
}

void WorldView::onDisabled() { cancel(&WorldView::SetExplorationEffect); }

// ---- Selecting a stage

void WorldView::OnClickStage(int position) {
  if (position < 0 || position >= int(stageDataScripts.size())) return;
  const TableRow<StageDataScript> stage = stageDataScripts[std::size_t(position)];
  worldMissionInfo->Close();  // both panels share one place
  nowIndex = position;
  markSelected(position);
  SetEffect(false);
  GameMaster::Instance()->SetSelectedStage(stage->ID);
  worldStageInfo->init(stage);
  heroLineupController->SetEnemyForStage(stage);
  heroLineupController->SetButtonEnabledForWorld(GameMaster::Instance()->IsUnlockStage(stage->ID));
  heroLineupController->RefreshDropInfo();
}

void WorldView::OnClickStageId(int stage_id) { OnClickStage(positionOf(stage_id)); }

void WorldView::CloseStageInfo() {
  markSelected(-1);
  SetEffect(true);
  GameMaster::Instance()->SetSelectedStage(0);
  heroLineupController->SetButtonEnabledForWorld(false);
}

// Closes the panels directly: a hidden view doesn't receive their OnClose events.
void WorldView::InitForTutorial() {
  if (worldStageInfo->object().active()) CloseStageInfo();
  for (MapPanel* panel :
       std::initializer_list<MapPanel*>{worldMissionInfo.get(), worldStageInfo.get(), worldExplorationInfo.get()})
    if (panel->object().active()) panel->CloseImmediately();
  SetEffect(true);
  moving.stop();
  MapScroll->setHorizontal(0);
}

int WorldView::positionOf(int stage_id) const {
  const auto found = std::ranges::find_if(stageDataScripts, [=](const auto& stage) { return stage->ID == stage_id; });
  return found == stageDataScripts.end() ? -1 : int(found - stageDataScripts.begin());
}

void WorldView::updateStage(int stage_id) {
  if (const int position = positionOf(stage_id); position >= 0)
    WorldStages[std::size_t(position)]->UpdateData(stage_id, grayscaleMat);
}

void WorldView::onChangeInfo(int stage_id) {
  updateStage(stage_id);
  heroLineupController->RefreshDropInfo();
}

void WorldView::markSelected(int position) {
  for (std::size_t i = 0; i < WorldStages.size(); ++i) WorldStages[i]->showSelected(int(i) == position);
}

void WorldView::SetEffect(bool on) {
  for (const GameObject& effect : MapEffect) effect->setActive(on);
  for (const Ref<EventStage>& marker : EventStages) marker->onEffect(on);
}

// ---- Missions of the week

void WorldView::OnClickEventStage(int index) {
  worldStageInfo->Close();
  worldMissionInfo->Init(index);
  SetEffect(false);
}

void WorldView::CloseMissionInfo() {
  SetEffect(true);
  updateEvent();
}

void WorldView::updateEvent() {
  for (const Ref<EventStage>& marker : EventStages) marker->UpdateData();
}

// ---- Moving the map

void WorldView::stepBy(int step) {
  const int next = nowIndex + step;
  if (next < 0 || next >= int(stageDataScripts.size())) return;
  if (moving.running() || TutorialManager::Instance()->isPlayTutorial()) return;
  moving = start(moveMap(mapPositionOf(next)));
  OnClickStage(next);
}

float WorldView::mapPositionOf(int position) const { return float(position) / float(WorldStages.size()); }

Sequence WorldView::moveMap(float target) {
  const float from = MapScroll->horizontal();
  return over(mapMoveTime, [=, this](float share) { MapScroll->setHorizontal(lerp(from, target, share)); });
}

// ---- Explorations

void WorldView::OnClickExploration(int race) {
  DropItemPopupManager::hide();  // it would cover the window
  worldMissionInfo->Close();
  worldExplorationInfo->SetData(Unit::RACE(race), whileAlive(&WorldView::SetExplorationEffect));
  SetEffect(false);
}

void WorldView::CloseExploration() { worldExplorationInfo->Close(); }

// Does nothing while a stage is selected: one of the effects is a text in the place where its enemies are shown.
void WorldView::showMapEffects() {
  if (!worldStageInfo->isOpen()) SetEffect(true);
}

// Shows marks for explorers, and schedules the next call for when an exploration ends, or earlier.
void WorldView::SetExplorationEffect() {
  cancel(&WorldView::SetExplorationEffect);
  std::optional<double> soonest;
  for (std::size_t i = 0; i < ExplorationOnEffect.size(); ++i) {
    const double left = HeroData::GET_EXPLORATION_REMAIN_TIME_AT_RACE(Unit::RACE(i + 1));
    ExplorationOnEffect[i]->setActive(left > 0);
    ExplorationRewardEffect.at(i)->setActive(left == 0);
    if (left > 0) soonest = std::min(left, soonest.value_or(left));
  }
  if (soonest) after(std::min(float(*soonest), longestMarkDelay), &WorldView::SetExplorationEffect);
}

// ---- Decorations that lead into tutorials

void WorldView::showDecorations() {
  SetTombstoneButton(hasSeen(Tutorial::FIRST_JOE));
  SetExplorationEffect();
  AprilFoolLuluImage->setActive(EventRecord::Instance()->GetAprilFoolEventLuluKind() == EventFoolsDay::WORLD);
  if (hasSeen(Tutorial::FIRST_WARISLAND)) SetTreasureShip();
}

// `joeHasLeft`: Joe isn't beside the road any more, and the tombstone at its end is shown.
void WorldView::SetTombstoneButton(bool joeHasLeft) {
  JoeButton->setActive(!joeHasLeft);
  JoeMark->setActive(!joeHasLeft);
  JoeEffect->setActive(false);
  Tombstone->setActive(joeHasLeft);
  const bool allWon = UserData::Instance()->IsCompletedStage();
  TombstoneButton01->setActive(!allWon);
  TombstoneButton02->setActive(allWon);
}

int WorldView::treasureShipAt(Date time) {
  const Date::Parts utc = time.toUtc().parts();
  return treasureShips[std::size_t((utc.day - 1) * 2 + utc.hour / 12) % treasureShips.size()];
}

void WorldView::SetTreasureShip() {
  const int inSight = treasureShipAt(Date::utcNow());
  for (std::size_t i = 0; i < JoeTreasureShips.size(); ++i) JoeTreasureShips[i]->setActive(int(i) == inSight);
}

void WorldView::OnClickJoeButton() {
  if (hasSeen(Tutorial::FIRST_JOE)) return;
  TutorialManager::Instance()->CheckEventTutorial(Tutorial::FIRST_JOE);
  TutorialManager::Instance()->goEventTutorial();
  start(joeLeaves());
}

Sequence WorldView::joeLeaves() {
  JoeEffect->setActive(true);
  co_await seconds(joeLeavingTime);
  SetTombstoneButton(true);
}

void WorldView::OnClickTombstoneButton() {
  guide(UserData::Instance()->IsCompletedStage() ? Tutorial::GUIDE_THUMBSTONE_WORLD_ALL_CLEAR
                                                 : Tutorial::GUIDE_THUMBSTONE_WORLD_NO_CLEAR);
}
void WorldView::OnClickAprilFoolLulu() { guide(Tutorial::GUIDE_APRIL_FOOL); }
void WorldView::OnClickTreasureShip() { guide(Tutorial::GUIDE_JOE_TREASURE_SHIP); }

Sequence WorldView::checkEventTutorial() {
  co_await until([] { return GameMaster::Instance()->isLoadingComplete; });
  queueEarnedTutorials();
  TutorialManager::Instance()->goEventTutorial();
}
