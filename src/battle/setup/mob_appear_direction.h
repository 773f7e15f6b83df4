// How monsters enter the battle. So far plainly: they walk, drop or jump to their place, or wait for their fence,
// without the camera's attention and without vines.
#pragma once

#include "engine/scene/component.h"

class MobAppearDirection : public engine::Component {
  COMPONENT(MobAppearDirection, engine::Component)

  enum DIRECTION_KIND { NONE = 0, MOVE = 1, FALL = 2, PARABOLIC = 3, FENCE = 4, VINE = 5, MOB_ITEM = 6 };

  struct AppearValue {
    float speed = 0;   // of the walk's clip
    float dist = 0;    // to walk, drop or jump; a walk of 0 ends where the battle is
    float height = 0;  // of the jump
    float time = 0;
  };

  // For the unit's own AI handler to run. At its end the unit is a target and fights.
  static engine::Sequence StartAppearDirection(DIRECTION_KIND kind, engine::Ref<engine::SceneObject> unit,
                                               AppearValue value, bool isPreLoading);
};
