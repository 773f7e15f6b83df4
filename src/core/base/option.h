// The push messages that the player has agreed to, as the server sends them: "on" for each.
#pragma once

#include <string>

#include "engine/base/fields.h"

struct Option {
  struct Push {
    std::string advertising, notice, mission_complete, warisland;
    FIELDS(advertising, notice, mission_complete, warisland)
  };
  Push push;
  FIELDS(push)
};
