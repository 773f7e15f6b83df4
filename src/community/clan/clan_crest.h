// Returns the coat of arms of a clan. It depends only on the name, so that all players see the same one.
#pragma once

#include <string>

#include "core/base/game_object.h"

engine::Ref<engine::Sprite> crestOf(const std::string& clanName);
