// What the login says of the fellowships beside their levels.
#pragma once

#include "engine/base/fields.h"

struct FellowshipInfo {
  int s_w = 0, d = 0;
  FIELDS(s_w, d)
};
