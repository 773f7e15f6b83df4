// Today's raids and defences, as sent with the login. Unused, because RecordInfo contains the same numbers.
#pragma once

#include "engine/base/fields.h"

struct FellowshipInfo {
  int s_w = 0, d = 0;
  FIELDS(s_w, d)
};
