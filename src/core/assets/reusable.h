// The object pool asks this of a template that has it: can its copies be used again?
#pragma once

#include "core/base/game_object.h"

class Reusable : public engine::Component {
  COMPONENT(Reusable, engine::Component)

  virtual bool isReusable() const { return true; }
};
