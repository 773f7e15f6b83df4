// Draws a box in one of the theme's styles behind the element's content.
#pragma once

#include "engine/ui/graphic.h"

namespace engine {

class Panel : public Graphic {
  COMPONENT(Panel, Graphic)

  const std::string& style() const { return style_; }
  void setStyle(const std::string& style);

  const BoxLook* box() const override { return &theme().box(style_); }
  void draw(Painter& painter) const override;
  bool isBackground() const override { return true; }

  FIELDS((style_, "style"))

 protected:
  Color usualColor() const override { return box()->fill; }

 private:
  std::string style_ = "panel";
};

}  // namespace engine
