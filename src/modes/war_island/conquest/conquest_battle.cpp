#include "modes/war_island/conquest/conquest_battle.h"

#include "battle/flow/battle_result.h"
#include "battle/flow/current_battle.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "rewards/result/result_ui_data.h"

int conquestEnemyRank() {
  return ConquestScript::GET_RANK(ConquestGameManager::Instance()->SelectStageId,
                                  ConquestPartyManager::Instance()->rank);
}

void showConquestResult(bool isWin) {
  const auto result = std::make_shared<ResultUIData>();
  result->initConquest();
  result->isWin = isWin;
  result->AddExp(1);
  result->AddGold(2);
  result->AddBall(3);
  result->AddMod(100);
  ConquestGameManager::Instance()->ReportBattle();
  showResult(battle::hub()->ResultUIManager, result);
}
