// The rewards of the week and the month, as the server tells them.
#pragma once

#include <string>

#include "engine/base/fields.h"

struct RewardData {
  int id = 0;
  int rank = 0;
  FIELDS(id, rank)
};

// Who won a first prize.
struct RewardFirstUser {
  int id = 0;
  std::string nickname;
  FIELDS(id, nickname)
};
