// How an effect template is placed and how long it stays.
#pragma once

#include "engine/scene/component.h"

class FxEffect : public engine::Component {
  COMPONENT(FxEffect, engine::Component)

  bool IsTrail = false;  // it draws a trail, and so can't be used again elsewhere
  FIELDS(IsTrail)
};
