// How monsters enter the battle: they walk, drop or jump to their place, slide down a vine, or wait for their fence.
#pragma once

#include "core/base/game_object.h"
#include "data/tables/entrance_kind.h"

class MobAppearDirection : public engine::Component {
  COMPONENT(MobAppearDirection, engine::Component)

  using DIRECTION_KIND = EntranceKind;
  using enum EntranceKind;

  struct AppearValue {
    float speed = 0;   // of the walk's clip
    float dist = 0;    // to walk, drop or jump; a walk of 0 ends where the battle is
    float height = 0;  // of the jump
    float time = 0;
  };

  // For the unit's own AI handler to run; the way itself runs here. At its end the unit is a target and fights.
  engine::Sequence StartAppearDirection(DIRECTION_KIND kind, GameObject unit, AppearValue value, bool isPreLoading);
};
