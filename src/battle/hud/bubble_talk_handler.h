// A speech bubble over a unit.
#pragma once

#include <optional>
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
  // Broken into lines of the bubble's width. Abbreviated, it is cut off in the second.
  void SetBubbleText(const std::string& speech, bool isAbbreviation);

  // So high over the speaker's feet, or over his head if that is higher; called again whenever he may have moved. The
  // bubble stays in the picture, also when he leaves it.
  void StandOver(const engine::SceneObject& speaker, float height);

 private:
  std::string shortened(std::string line) const;
  float widthOf(const std::string& line) const;

  std::vector<engine::Ref<engine::Graphic>> parts;
  std::optional<float> crown;  // of the speaker, when he began: he may nod
};
