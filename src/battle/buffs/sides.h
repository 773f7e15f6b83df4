// Who fights now on a unit's side and against it, summons aside. Outside a battle there is nobody.
#pragma once

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "engine/physics/queries.h"

engine::Found<Units::value_type> teamOf(const GameObject& unit);  // with the unit itself
engine::Found<Units::value_type> enemiesOf(const GameObject& unit);
