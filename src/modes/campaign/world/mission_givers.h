// The six persons on the world map, and their missions of the week.
#pragma once

#include "core/base/game_object.h"
#include "data/tables/world_mission.h"

engine::Ref<engine::Sprite> giverPicture(WorldMissionScript::Npc giver);  // nullptr for NONE
// Returns nullptr if the slot has no mission.
TableRow<WorldMissionScript> missionInSlot(int slot);
