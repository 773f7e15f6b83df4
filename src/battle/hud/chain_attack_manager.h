// Chain attacks, in which three heroes strike together. So far only who calls them.
#pragma once

#include "engine/scene/component.h"

class ChainAttackManager : public engine::Component {
  COMPONENT(ChainAttackManager, engine::Component)

  bool isBlueAutoUse = false;  // the game does, as soon as it can
};
