#include "battle/flow/battle_result.h"

#include "battle/flow/battle_end.h"
#include "battle/hud/battery_saving_manager.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"

using namespace engine;

void addBattleRewards(ResultUIData& result, const BattleRewards& reply, int gainedExp) {
  result.AddExp(gainedExp);
  result.AddGold(reply.r_gold);
  result.AddBall(reply.r_ball);
  result.AddMod(reply.r_mod_id);
  result.AddPoint(reply.c_s_r.u_s, reply.c_s_r.u_r);
  result.AddMyTopPoint(reply.c_s_r.u_t_s, reply.c_s_r.u_t_r);
  result.AddTopPointRankingList(reply.c_s_r.t_l);
}

void showResult(const Ref<ResultUIManager>& screen, const SharedRef<ResultUIData>& result) {
  if (!screen) return;
  BatterySavingManager::Instance()->AddResultData(result);
  screen->ResultOn(result, 0);
}

void showUnpaidResult(const Ref<ResultUIManager>& screen, const SharedRef<ResultUIData>& result) {
  if (!screen) return;
  screen->ResultOn(result, 0);
  screen->StopAutoRetry();
}
