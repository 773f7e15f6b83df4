// Who fights now on a unit's side and against it, summons aside. Outside a battle there is nobody.
#pragma once

#include <vector>

#include "battle/units/units.h"
#include "core/base/game_object.h"

Units teamOf(const GameObject& unit);  // with the unit itself
Units enemiesOf(const GameObject& unit);
