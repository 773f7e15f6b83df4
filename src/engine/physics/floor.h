// Where agents can walk: a rectangle in its object's own plane, as it lies when they next look for a way. Scenes lay
// out their ground with these, and cut out with blocked ones what nobody walks through.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class Floor : public Component {
  COMPONENT(Floor, Component)

  Vec2 size{10, 10};  // along x and z
  bool blocked = false;
  bool round = false;  // the circle or oval within that rectangle
  FIELDS(size, blocked, round)

  void onEnabled() override;
  void onDisabled() override;
};

}  // namespace engine
