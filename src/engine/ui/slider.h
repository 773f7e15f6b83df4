// Controls for a value within a range.
#pragma once

#include "engine/ui/control.h"

namespace engine {

class Slider : public Control {
  COMPONENT(Slider, Control)

  Event<float> changed;   // raised by every change, also those made by code
  Event<float> released;  // raised when the player releases the slider

  float value() const { return value_; }
  void setValue(float value);

  float wantedWidth() const override { return 200; }
  float leastWidth() const override { return 80; }
  float wantedHeight(float) const override { return 40; }
  void draw(Painter& painter) const override;

  void onPointerDown(const PointerEvent& event) override;
  void onPointerUp(const PointerEvent& event) override;
  void onDrag(const PointerEvent& event) override { follow(event); }

  FIELDS((value_, "value"), (min_, "min"), (max_, "max"), (whole_, "whole"), (change_, "change"))

 protected:
  std::string usualStyle() const override { return "slider"; }

 private:
  void follow(const PointerEvent& event);

  float value_ = 0, min_ = 0, max_ = 1;
  bool whole_ = false;  // only integers
  Bindings change_;
};

// Shows which part of a scroll view's content is visible, and scrolls it. The value 1 is the top or the right end.
class ScrollBar : public Control {
  COMPONENT(ScrollBar, Control)

  Event<float> changed;

  float value() const { return value_; }
  void setValue(float value);
  bool isVertical() const { return vertical_; }
  // The visible share of the content, from 0 to 1.
  float handle() const { return handle_; }
  void setHandle(float part) { handle_ = clamp01(part); }

  float wantedWidth() const override { return vertical_ ? 8 : 100; }
  float wantedHeight(float) const override { return vertical_ ? 100 : 8; }
  void draw(Painter& painter) const override;
  void onPointerDown(const PointerEvent& event) override;
  void onDrag(const PointerEvent& event) override;

  FIELDS((value_, "value"), (handle_, "handle"), (vertical_, "vertical"))

 protected:
  std::string usualStyle() const override { return "scrollBar"; }

 private:
  float value_ = 1, handle_ = 0.2f;
  bool vertical_ = true;
};

}  // namespace engine
