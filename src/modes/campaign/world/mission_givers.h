// The six who stand on the world map, and the missions that they have for the week.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "data/tables/world_mission.h"

// Of nobody there is neither.
engine::Ref<engine::Sprite> giverPicture(WorldMissionScript::Npc giver);
std::string giverName(WorldMissionScript::Npc giver);

// None when the slot has no mission, or one that this version doesn't know.
TableRow<WorldMissionScript> missionInSlot(int slot);
