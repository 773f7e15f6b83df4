// The player's account.
#pragma once

#include <string>

#include "core/singleton.h"

class UserData : public Singleton<UserData> {
  COMPONENT(UserData, Singleton<UserData>)

  std::string Nickname;  // empty until the login
  int Gold = 0, Chip = 0, Ball = 0, BallSuper = 0;
};
