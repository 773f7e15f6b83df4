// The six persons on the world map, and their missions of the week.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "data/tables/world_mission.h"

// Return nullptr and "" for NONE.
engine::Ref<engine::Sprite> giverPicture(WorldMissionScript::Npc giver);
std::string giverName(WorldMissionScript::Npc giver);

// nullptr if the slot has no mission, or one that this version doesn't know
TableRow<WorldMissionScript> missionInSlot(int slot);
