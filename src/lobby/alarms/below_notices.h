// What friends say steps below the notices' place as long as a notice stands there, in battle and in the lobby.
#pragma once

#include "core/base/game_object.h"

class BelowNotices : public engine::Component {
  COMPONENT(BelowNotices, engine::Component)

  void onFrame() override;
};
