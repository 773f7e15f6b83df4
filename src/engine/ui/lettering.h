// Cached layout of a text. It is computed again only if the text, its style or the size of its area has changed.
#pragma once

#include <optional>
#include <string>

#include "engine/draw/text_layout.h"

namespace engine {

class Lettering {
 public:
  const TextLayout& layout(const std::string& text, const TextStyle& style, Rect area) const {
    const Vec2 room(area.width, area.height);
    if (!made_ || made_->room != room || made_->style != style || made_->text != text)
      made_ = Made{text, style, room, layOut(text, style, room)};
    return made_->layout;
  }

 private:
  struct Made {
    std::string text;
    TextStyle style;
    Vec2 room;
    TextLayout layout;
  };
  mutable std::optional<Made> made_;
};

}  // namespace engine
