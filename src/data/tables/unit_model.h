#pragma once

#include <string_view>

#include "core/base/game_object.h"

class StageUnitScript;

// The template of a unit's figure, whose name is made with the unit's model: "{0}", "summon_{0}". Another's server can
// have units for which this program has no figure. These look like the nearest ones of their kind; the log tells once.
GameObject unitModel(const StageUnitScript& unit, std::string_view name = "{0}");
