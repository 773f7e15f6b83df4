// Where the start scene hands over: from here the player is to be logged in. For now its screen only says that this is
// still to come.
#pragma once

#include "engine/scene/component.h"

class LogInHandler : public engine::Component {
  COMPONENT(LogInHandler, engine::Component)
};
