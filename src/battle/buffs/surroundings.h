// What buffs need of the battle around a unit. In the show room there is none: then there is no hub, and no other unit.
#pragma once

#include "engine/physics/queries.h"

class StagePlayController;
class StageResourceManager;

namespace surroundings {

using GameObject = engine::Ref<engine::SceneObject>;

engine::Ref<StageResourceManager> hub();
engine::Ref<StagePlayController> playController();
// Those who fight now, without summons. The team includes the unit itself.
engine::Found<GameObject> teamOf(const GameObject& unit);
engine::Found<GameObject> enemiesOf(const GameObject& unit);

}  // namespace surroundings
