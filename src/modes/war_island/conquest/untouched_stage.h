// How a stage of the conquest is when the game begins. Both ends ask it, each of its own tables.
#pragma once

#include <functional>

#include "modes/war_island/conquest/conquest_game_data.h"

class ConquestScript;
class StageUnitScript;
class SummonScript;

namespace conquest {

struct BossTables {
  std::function<const SummonScript*(int id)> boss;  // none for one that isn't a summon boss
  std::function<const StageUnitScript*(int id)> unit;
};
ConquestGameData::Stage untouchedStage(const ConquestScript& stage, int grade, const BossTables& tables);

}  // namespace conquest
