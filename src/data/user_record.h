// The player's statistics.
#pragma once

#include <vector>

#include "core/singleton.h"

class UserRecord : public Singleton<UserRecord> {
  COMPONENT(UserRecord, Singleton<UserRecord>)

  std::vector<int> HeroCollection;  // every hero that the player ever had
  void UpdateGetHeroID(int id);
};
