#include "modes/war_island/conquest/conquest_defence_factory_manager.h"

#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "modes/war_island/conquest/conquest_battle.h"
#include "rules/conquest.h"

using namespace engine;

REGISTER(ConquestDefencePlayController)

namespace {

constexpr float controlRadius = 14;

}  // namespace

std::unique_ptr<ISettingManager> ConquestDefenceFactoryManager::makeSetUp() const {
  return std::make_unique<ConquestDefenceSettingManager>();
}

Sequence ConquestDefenceSettingManager::Loading() {
  return sendLineup(LineupManager::CONQUEST, true, FirebaseAnalytics::Category::Conquest_Defence);
}

void ConquestDefenceSettingManager::AddPlayController(const GameObject& parent) {
  parent->add<ConquestDefencePlayController>();
}

int ConquestDefenceSettingManager::tableRound(int wave) const {
  return DefenceSettingManager::tableRound(wave) + conquest::skippedRounds;
}

int ConquestDefenceSettingManager::unitRank(const StageUnitScript&, int) const { return conquestEnemyRank(); }

void ConquestDefencePlayController::init() {
  DefencePlayController::init();
  mapRadius = controlRadius;
}

Sequence ConquestDefencePlayController::playDefenceStartEvent() {
  battle::camera()->playBattleCameraAnimation();
  co_await seconds(hmanager->HeroAppear());
}

Sequence ConquestDefencePlayController::reportRound(bool) { co_await nextFrame(); }

void ConquestDefencePlayController::SetResult(bool isWin) { showConquestResult(isWin); }
