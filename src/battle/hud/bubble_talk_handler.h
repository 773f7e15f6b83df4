// A speech bubble over a unit. So far it shows all that is said.
#pragma once

#include <string>

#include "core/base/game_object.h"

class BubbleTalkHandler : public engine::Component {
  COMPONENT(BubbleTalkHandler, engine::Component)

  engine::Ref<engine::Text> bubbleText;
  FIELDS(bubbleText)

  void InitBubble(bool isEventScene);
  void SetBubbleText(const std::string& speech, bool isAbbreviation);
};
