// The events on the lobby's board. So far no banners take turns on it.
#pragma once

#include "core/base/game_object.h"

class EventBoard : public engine::Component {
  COMPONENT(EventBoard, engine::Component)

  void StartBanner() {}
};
