// The steps from a battle's end to its result screen, which all modes take.
#pragma once

#include "core/base/game_object.h"

class ResultUIData;
class ResultUIManager;
struct BattleRewards;

// Experience, gold, balls, the mod, and the points with their ranking.
void addBattleRewards(ResultUIData& result, const BattleRewards& reply, int gainedExp);
// The record joins those of the run. Without a screen the player has left while the server was asked.
void showResult(const engine::Ref<ResultUIManager>& screen, const engine::SharedRef<ResultUIData>& result);
// The server has refused the report, and the player was told why. Nothing is won, and a run of battles ends here.
void showUnpaidResult(const engine::Ref<ResultUIManager>& screen, const engine::SharedRef<ResultUIData>& result);
