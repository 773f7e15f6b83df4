// A clan's coat of arms follows from its name, so that it is the same for everybody.
#pragma once

#include <string>

#include "core/base/game_object.h"

engine::Ref<engine::Sprite> crestOf(const std::string& clanName);
