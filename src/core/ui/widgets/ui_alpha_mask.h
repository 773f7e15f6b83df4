// Lets the picture beside it show only within a rectangle of the screen, which it writes into the picture's material.
#pragma once

#include <memory>

#include "engine/ui/element.h"
#include "engine/view/material.h"

class UIAlphaMask : public engine::Element {
  COMPONENT(UIAlphaMask, engine::Element)

  static constexpr float CANVAS_WIDTH = 1280, CANVAS_HEIGHT = 720;
  float left = 0, top = 0, rect_width = 100, rect_height = 100;  // from the upper left of a screen of that size
  FIELDS(left, top, rect_width, rect_height)

  void onStarted() override;
  void prepare(engine::Painter& painter) const override;

 private:
  std::unique_ptr<engine::Material> material;  // its own, for others may share the picture's
};
