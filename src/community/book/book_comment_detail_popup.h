// Reviews are cut to two lines where they stand; a bubble beside one shows all of it.
#pragma once

#include <string>

#include "core/base/game_object.h"

struct TwoLines {
  std::string text;  // fit for a label, whoever wrote it
  bool isCut = false;
};
// The character that fills the first line still ends it; "..." stands for the one that fills the second.
TwoLines lineOverCalculrate(const std::string& msg, float width, float fontSize);
TwoLines lineOverCalculrate(const std::string& msg, const engine::Text& label);

class BookCommentDetailPopup : public engine::Component {
  COMPONENT(BookCommentDetailPopup, engine::Component)

  static void SHOW(const engine::Rectangle& box, const std::string& msg);

  engine::Ref<engine::CanvasGroup> ImageCv;
  engine::Ref<engine::Rectangle> ImageRect;
  engine::Ref<engine::Text> TalkMsg;
  FIELDS(ImageCv, ImageRect, TalkMsg)

 private:
  engine::Sequence showAt(engine::Vec2 corner);
};
