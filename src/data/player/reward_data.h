// The weekly and monthly rewards, as sent by the server.
#pragma once

#include <string>

#include "engine/base/fields.h"

struct RewardData {
  int id = 0;
  int rank = 0;
  FIELDS(id, rank)
};

// A player who has won a first prize.
struct RewardFirstUser {
  int id = 0;
  std::string nickname;
  FIELDS(id, nickname)
};
