// Text in one of the theme's styles. `text` can contain the marks <color> and <size> (draw/rich_text.h).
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

  // The size that the text needs: without line breaks except its own, or, for preferredHeight, wrapped to a width. Up
  // to date after every change.
  Vec2 preferredSize() const;
  float preferredWidth() const { return preferredSize().x; }
  float preferredHeight(float width) const;

  // Whether the text doesn't fit its place even at its minimum size.
  bool isCut() const;
  // Set by code that looks up texts by key, if the text is missing, so that faultsInSight() can report the key.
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
  bool takesPointerByDefault() const override;

 private:
  const TextLook& look() const;
  TextStyle layoutStyle() const;
  void changed();

  std::string text_;
  std::string style_;  // empty: the style given by the surrounding box
  std::optional<float> size_;
  std::optional<bool> bold_;
  std::optional<Anchor> align_;
  std::optional<ThemeColor> outline_;
  float lineSpacing_ = 1;
  std::optional<float> least_;  // the minimum size, to which the text shrinks if its place is too small
  bool wrap_ = true;
  bool marked_ = true;  // false: marks for colour and size are shown as plain text
  // The maximum number of lines; 0: unlimited. For texts of any length, such as other players' words: with a limit, a
  // text that is too long ends in an ellipsis, and shrinks before only if `least_` is set.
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
