#include "modes/war_island/summon/conquest_summon_factory_manager.h"

#include "battle/setup/flow/battle_links.h"
#include "battle/setup/flow/battle_result.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "rewards/result/result_ui_data.h"

using namespace engine;

REGISTER(ComquestSummonPlayController)

std::unique_ptr<ISettingManager> ConquestSummonFactoryManager::makeSetUp() const {
  const ConquestGameManager& game = *ConquestGameManager::Instance();
  const int rank = ConquestScript::GET_RANK(game.SelectStageId, ConquestPartyManager::Instance()->rank);
  return std::make_unique<ConquestSummonSettingManager>(game.GetSelectStageData().named_id, rank);
}

Sequence ConquestSummonSettingManager::Loading() {
  return sendLineup(LineupManager::CONQUEST, true, FirebaseAnalytics::Category::Conquest_Summon);
}

void ConquestSummonSettingManager::AddPlayController(const GameObject& parent) {
  parent->add<ComquestSummonPlayController>();
}

float ComquestSummonPlayController::getRankPoint() const { return rankPointOf(ConquestPartyManager::Instance()->rank); }

void ComquestSummonPlayController::SetResult(bool isWin) { showConquestResult(isWin); }

void showConquestResult(bool isWin) {
  const auto result = std::make_shared<ResultUIData>();
  result->initConquest();
  result->isWin = isWin;
  result->AddExp(1);
  result->AddGold(2);
  result->AddBall(3);
  result->AddMod(100);
  showResult(battle_links::hub().ResultUIManager, result);
}
