#include "battle/ai/stage_unit_controller.h"

#include <algorithm>

#include "engine/scene/scene_object.h"

REGISTER(StageUnitController)

void StageUnitController::GetBlueTeam(bool, Units& team) const {
  std::ranges::copy_if(blueTeam, std::back_inserter(team), [](const auto& unit) { return unit && unit->active(); });
}
