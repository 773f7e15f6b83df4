// Somebody on the world map who has a mission for the week. So far they only stand there.
#pragma once

#include "engine/scene/component.h"

class EventStage : public engine::Component {
  COMPONENT(EventStage, engine::Component)

  void OnClick();
  OPERATIONS(OnClick)
};
