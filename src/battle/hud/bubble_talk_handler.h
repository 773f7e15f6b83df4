// A speech bubble over a unit.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class BubbleTalkHandler : public engine::Component {
  COMPONENT(BubbleTalkHandler, engine::Component)

  engine::Ref<engine::Animator> animator;
  engine::Ref<engine::Text> bubbleText;
  FIELDS(animator, bubbleText)

  void InitBubble(bool isEventScene);
  void ShowParts(bool isShown);
  // Broken into lines of the bubble's width. Abbreviated, it is cut off in the second.
  void SetBubbleText(const std::string& speech, bool isAbbreviation);

 private:
  float widthOf(const std::string& line) const;

  std::vector<engine::Ref<engine::Graphic>> parts;
};
