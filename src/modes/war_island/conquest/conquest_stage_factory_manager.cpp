#include "modes/war_island/conquest/conquest_stage_factory_manager.h"

#include "battle/flow/current_battle.h"
#include "battle/hud/battle_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/terrain/environment_manager.h"
#include "battle/units/stage_unit_controller.h"
#include "engine/base/format.h"
#include "modes/war_island/conquest/boss_damage.h"
#include "modes/war_island/conquest/conquest_battle.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"

using namespace engine;

REGISTER(ConquestStagePlayController)

namespace {
TableRow<ConquestScript> selectedStage() { return ConquestScript::GET(ConquestGameManager::Instance()->SelectStageId); }
}  // namespace

std::unique_ptr<ISettingManager> ConquestStageFactoryManager::makeSetUp() const {
  return std::make_unique<ConquestStageSettingManager>();
}

void ConquestStageSettingManager::Init(const Ref<MapSettingManager>& setUp) {
  manager = setUp;
  const TableRow<ConquestScript> stage = selectedStage();
  const std::size_t grade = std::size_t(ConquestPartyManager::Instance()->rank);
  battle::hub()->enviromentmanager->SetEnvValue(stage->env_kind, stage->env_value.at(grade));
}

std::string ConquestStageSettingManager::GetMapFileName() const {
  return format("{0}-challenge_1", selectedStage()->map_name);
}

Sequence ConquestStageSettingManager::Loading() {
  return sendLineup(LineupManager::CONQUEST, false, FirebaseAnalytics::Category::Conquest_Stage);
}

void ConquestStageSettingManager::AddPlayController(const GameObject& parent) {
  parent->add<ConquestStagePlayController>()->SetStartSection();
  if (selectedStage()->isBossStage()) parent->add<BossDamage>();
}

int ConquestStageSettingManager::unitRank(const StageUnitScript&, int) const { return conquestEnemyRank(); }

void ConquestStagePlayController::StartPlay(float delay) {
  StagePlayController::StartPlay(delay);
  if (selectedStage()->isBossStage()) start(introduceBoss());
}

// Shows the boss's hit points in the title as soon as it appears, because friends may have damaged it already.
Sequence ConquestStagePlayController::introduceBoss() {
  GameObject boss;
  co_await until([&boss] {
    boss = battle::units()->findUnit(ConquestGameManager::Instance()->GetSummonId());
    return boss && boss->activeInTree();
  });
  BattleManager& screen = *battle::hub()->battleManager;
  screen.InitMobInfo(boss->get<StageUnitStatus>());
  screen.TurnOnMobInfo();
}

void ConquestStagePlayController::SetResult(bool isWin) { showConquestResult(isWin); }
