// How monsters enter the battle: they walk, drop or jump to their place, slide down a vine, or wait for their fence.
#pragma once

#include "core/base/game_object.h"
#include "data/tables/entrance_kind.h"

class MobAppearDirection : public engine::Component {
  COMPONENT(MobAppearDirection, engine::Component)

  using DIRECTION_KIND = EntranceKind;
  using enum EntranceKind;

  struct AppearValue {
    float speed = 0;   // speed of the walking clip
    float dist = 0;    // distance to walk, drop or jump; 0: walk until the battlefield is reached
    float height = 0;  // of the jump
    float time = 0;
  };

  // Plays the entrance of a unit, which at its end becomes a target and fights. The unit's StageAIHandler must run this
  // sequence; the movement itself runs on this component.
  engine::Sequence StartAppearDirection(DIRECTION_KIND kind, GameObject unit, AppearValue value, bool isPreLoading);
};
