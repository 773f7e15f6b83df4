// The initial state of a conquest's stage. Client and server both compute it, each from its own tables.
#pragma once

#include <functional>

#include "modes/war_island/conquest/conquest_game_data.h"

class ConquestScript;
class StageUnitScript;
class SummonScript;

namespace conquest {

struct BossTables {
  std::function<const SummonScript*(int id)> boss;  // nullptr if the unit isn't a raid's boss
  std::function<const StageUnitScript*(int id)> unit;
};
ConquestGameData::Stage untouchedStage(const ConquestScript& stage, int grade, const BossTables& tables);

}  // namespace conquest
