// Sees to it that a phone lets the game keep its files. For now it takes for granted what it is to ask for.
#pragma once

#include "engine/scene/component.h"

class PermissionCheck : public engine::Component {
  COMPONENT(PermissionCheck, engine::Component)

  void Init() {}
};
