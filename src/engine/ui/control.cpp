#include "engine/ui/control.h"

#include "engine/draw/painter.h"
#include "engine/ui/image.h"

namespace engine {

REGISTER(Control)

namespace {

constexpr float unusable = 0.45f;     // how much shows of a control that can't be used
constexpr float pressedFlat = 0.75f;  // and of one that has no edge to sink by

}  // namespace

void Control::setStyle(const std::string& style) {
  if (style_ == style) return;
  style_ = style;
  contentChanged();
}

std::string Control::style() const { return style_ ? *style_ : object().get<Image>() ? "none" : usualStyle(); }

const BoxLook* Control::box() const {
  const std::string name = style();
  if (name == "none") return nullptr;
  const BoxLook& look = theme().box(name);
  return isOn() && !look.on.empty() ? &theme().box(look.on) : &look;
}

Color Control::usualColor() const { return box() ? box()->fill.value : Color(); }

bool Control::isHit(Vec2) const { return isTouched(); }

float Control::sinks() const { return isPressed() && box() ? box()->edgeHeight : 0; }

void Control::prepare(Painter& painter) const {
  if (!interactable_) painter.fade(unusable);
  if (const float depth = sinks(); depth > 0)
    painter.place(Placement::at({0, -depth}));
  else if (isPressed() && object().get<Image>())
    painter.fade(pressedFlat);
}

void Control::draw(Painter& painter) const {
  if (const BoxLook* const look = box()) drawBox(painter, rectangle().area(), *look, sinks());
}

}  // namespace engine
