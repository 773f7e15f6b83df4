// A text in one of the theme's styles. Marks for colour and size are kept as they were written.
#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/lettering.h"

namespace engine {

class Text : public Graphic {
  COMPONENT(Text, Graphic)

  const std::string& text() const { return text_; }
  void setText(const std::string& text);

  void setStyle(const std::string& style);
  float fontSize() const;
  void setFontSize(float size);
  void setAlign(const Anchor& align);
  void setOutline(Color color) { outline_ = ThemeColor{color}; }
  Color outline() const { return outline_ ? outline_->value : Color{0, 0, 0, 0}; }

  // The room that the text takes, right after every change: in one line for as long as nothing in it breaks the line,
  // or within a width.
  Vec2 preferredSize() const;
  float preferredWidth() const { return preferredSize().x; }
  float preferredHeight(float width) const;

  // Whether it is too large for its place even when shrunk.
  bool isCut() const;
  // Whoever looks words up by a key tells here when there were none, so that a look over the screen can name the gap.
  void setMissingKey(const std::string& key) { missingKey_ = key; }
  const std::string& missingKey() const { return missingKey_; }

  float wantedWidth() const override;
  float leastWidth() const override;
  float wantedHeight(float width) const override { return preferredHeight(width); }
  void draw(Painter& painter) const override;

  FIELDS((text_, "text"), (style_, "style"), (size_, "size"), (bold_, "bold"), (align_, "align"), (outline_, "outline"),
         (lineSpacing_, "lineSpacing"), (least_, "least"), (wrap_, "wrap"), (marked_, "marked"), (lines_, "lines"))

 protected:
  Color usualColor() const override;
  bool usuallyTouched() const override;

 private:
  const TextLook& look() const;
  TextStyle layoutStyle() const;
  void changed();

  std::string text_;
  std::string style_;  // none: as the box says in which it stands
  std::optional<float> size_;
  std::optional<bool> bold_;
  std::optional<Anchor> align_;
  std::optional<ThemeColor> outline_;
  float lineSpacing_ = 1;
  std::optional<float> least_;  // the size down to which it shrinks when its place is too small
  bool wrap_ = true;
  bool marked_ = true;  // off: marks stand as written
  // For what may be of any length, such as another player's words: it keeps its size, takes at most so many lines and
  // ends in an ellipsis where more was to come. 0: any number.
  int lines_ = 0;
  std::string missingKey_;

  struct Measured {
    TextStyle style;
    Vec2 size;
  };
  mutable std::optional<Measured> measured_;
  Lettering letters_;
};

}  // namespace engine
