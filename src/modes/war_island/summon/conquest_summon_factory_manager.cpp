#include "modes/war_island/summon/conquest_summon_factory_manager.h"

#include "modes/war_island/conquest/boss_damage.h"
#include "modes/war_island/conquest/conquest_battle.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"

using namespace engine;

REGISTER(ComquestSummonPlayController)

std::unique_ptr<ISettingManager> ConquestSummonFactoryManager::makeSetUp() const {
  return std::make_unique<ConquestSummonSettingManager>(ConquestGameManager::Instance()->GetSummonId(),
                                                        conquestEnemyRank());
}

Sequence ConquestSummonSettingManager::Loading() {
  return sendLineup(LineupManager::CONQUEST, true, FirebaseAnalytics::Category::Conquest_Summon);
}

void ConquestSummonSettingManager::AddPlayController(const GameObject& parent) {
  parent->add<ComquestSummonPlayController>();
  parent->add<BossDamage>();
}

float ComquestSummonPlayController::getRankPoint() const { return rankPointOf(ConquestPartyManager::Instance()->rank); }

void ComquestSummonPlayController::SetResult(bool isWin) { showConquestResult(isWin); }
