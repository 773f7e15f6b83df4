// Ground on which agents walk: a level rectangle along the axes of the world, or a circle. If there are several, the
// one that was enabled last counts.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class Floor : public Component {
  COMPONENT(Floor, Component)

  Vec2 size{10, 10};   // along x and z
  bool round = false;  // true: a circle with the diameter size.x
  FIELDS(size, round)

  void onEnabled() override;
  void onDisabled() override;
};

}  // namespace engine
