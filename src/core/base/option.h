// Which push messages the player agreed to, as the server says it: "on" for each that is wanted.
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
