// Figures by the names that tables give them. A table can name any template, but only a figure has clips of its own.
#pragma once

#include <string>
#include <string_view>

#include "core/base/game_object.h"

class StageUnitScript;

// None when there is no such figure.
GameObject figureNamed(const std::string& name);

// Of a unit, whose figure is named after its model: "{0}", "summon_{0}". Another's server can have units for which this
// program has none. These look like the nearest ones of their kind; the log tells once.
GameObject unitFigure(const StageUnitScript& unit, std::string_view name = "{0}");
