// Steps from a battle's end to its result screen, shared by all modes.
#pragma once

#include "core/base/game_object.h"

class ResultUIData;
class ResultUIManager;
struct BattleRewards;

// Adds experience, gold, balls, the mod, and the points with their ranking.
void addBattleRewards(ResultUIData& result, const BattleRewards& reply, int gainedExp);
// Shows the result, and adds it to the results of the current run of battles. Does nothing if `screen` is gone, because
// the player has left before the server's reply.
void showResult(const engine::Ref<ResultUIManager>& screen, const engine::SharedRef<ResultUIData>& result);
// Shows a result without rewards, after the server has refused the report and the player was told why. Ends a run of
// battles.
void showUnpaidResult(const engine::Ref<ResultUIManager>& screen, const engine::SharedRef<ResultUIData>& result);
