// A toast that shows an announcement of the world chat. It is as wide as its text.
#pragma once

#include <string>

#include "core/base/game_object.h"

class ChattingAlarm : public engine::Component {
  COMPONENT(ChattingAlarm, engine::Component)

  void SetText(const std::string& text);

  engine::Ref<engine::Text> AlramText;
  FIELDS(AlramText)
};
