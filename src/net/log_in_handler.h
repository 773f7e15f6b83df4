// Where the start scene hands over: from here the player is to be logged in. That is still to come; until then everyone
// may look round the lobby.
#pragma once

#include "engine/scene/component.h"

class LogInHandler : public engine::Component {
  COMPONENT(LogInHandler, engine::Component)

  void OnClickVisit();
  OPERATIONS(OnClickVisit)
};
