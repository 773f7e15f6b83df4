// Finds figures by the names in the tables. A table can name any template, but only figures have clips.
#pragma once

#include <string>
#include <string_view>

#include "core/base/game_object.h"

class StageUnitScript;

// nullptr if there is no such figure.
GameObject figureNamed(const std::string& name);

// Returns a unit's figure, which is named after its model: "{0}" or "summon_{0}". A third-party server can have units
// without a figure in this program; they get that of the unit of the same kind with the closest id. This is logged
// once.
GameObject unitFigure(const StageUnitScript& unit, std::string_view name = "{0}");
