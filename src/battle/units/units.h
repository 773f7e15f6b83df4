// A unit of a battle is a scene object; these are lists of them.
#pragma once

#include <vector>

#include "core/base/game_object.h"

using Units = std::vector<GameObject>;
