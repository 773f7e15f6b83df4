// A speech bubble over a unit.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class BubbleTalkHandler : public engine::Component {
  COMPONENT(BubbleTalkHandler, engine::Component)

  engine::Ref<engine::Animator> animator;
  engine::Ref<engine::Text> bubbleText;
  GameObject tail;
  FIELDS(animator, bubbleText, tail)

  void InitBubble(bool isEventScene);
  void ShowParts(bool isShown);
  // Sets the text, with line breaks for the bubble's width. With `isAbbreviation` it is cut off in the second line.
  void SetBubbleText(const std::string& speech, bool isAbbreviation);

  // Keeps the bubble this high above the speaker's feet, or above his head if that is higher. The bubble is whole
  // in the picture while he is there, and leaves with him.
  void StandOver(const GameObject& speaker, float height);
  void onFrameEnd() override;

 private:
  std::string shortened(std::string line) const;
  float widthOf(const std::string& line) const;

  std::vector<engine::Ref<engine::Graphic>> parts;
  GameObject speaker_;
  float height_ = 0;  // above the speaker's feet; later movements of his head are ignored
};
