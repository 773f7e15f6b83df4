// Tells the object pool whether a template's instances can be reused. Templates without this component are reusable.
#pragma once

#include "core/base/game_object.h"

class Reusable : public engine::Component {
  COMPONENT(Reusable, engine::Component)

  virtual bool isReusable() const { return true; }
};
