// Reviews are cut to two lines in lists. A bubble beside the box shows the whole text.
#pragma once

#include <string>

#include "core/base/game_object.h"

struct TwoLines {
  std::string text;  // passed through plainText, so that it is safe in a label
  bool isCut = false;
};
// Breaks and cuts `msg`. The character that reaches the width still belongs to the first line; in the second one "..."
// takes its place.
TwoLines lineOverCalculrate(const std::string& msg, float width, float fontSize);
TwoLines lineOverCalculrate(const std::string& msg, const engine::Text& label);

class BookCommentDetailPopup : public engine::Component {
  COMPONENT(BookCommentDetailPopup, engine::Component)

  static void SHOW(const engine::Rectangle& box, const std::string& msg);

  engine::Ref<engine::Rectangle> ImageRect;
  engine::Ref<engine::Text> TalkMsg;
  FIELDS(ImageRect, TalkMsg)

 private:
  void showAt(engine::Vec2 corner) const;
};
