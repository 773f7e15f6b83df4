// The weather of a battle. So far it is always fine.
#pragma once

#include "engine/scene/component.h"

class EnvironmentManager : public engine::Component {
  COMPONENT(EnvironmentManager, engine::Component)

  bool isOn = true;
  void TurnEnvironmentEffect(bool on) { isOn = on; }
};
