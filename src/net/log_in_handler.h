// Where the start scene hands over: from here the player is to be logged in. That is still to come; until then everyone
// may look round the lobby.
#pragma once

#include <string>

#include "engine/scene/component.h"

class LogInHandler : public engine::Component {
  COMPONENT(LogInHandler, engine::Component)

  enum LOGIN_TYPE { NONE = 0, GOOGLE = 1, FACEBOOK = 2, GUEST = 3 };
  static inline std::string otp;  // of the last login; it outlives the soft restart

  void OnClickVisit();
  OPERATIONS(OnClickVisit)
};
