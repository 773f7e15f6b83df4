#include "engine/ui/control.h"

#include "engine/draw/painter.h"
#include "engine/ui/clicks.h"
#include "engine/ui/image.h"

namespace engine {

REGISTER(Control)

namespace {

constexpr float unusable = 0.45f;     // opacity of a disabled control
constexpr float pressedFlat = 0.75f;  // opacity of a pressed control that shows an Image instead of a face
constexpr float pointedFlat = 0.88f;  // opacity of such a control under the mouse
constexpr float pointedLight = 0.1f;  // how much white is added to a face under the mouse

bool isPointedAt(const Control& control) { return controlUnderPointer().get() == &control && control.isUsable(); }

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

bool Control::isHit(Vec2) const { return takesPointer(); }

float Control::sinks() const { return isPressed() && box() ? box()->edgeHeight : 0; }

void Control::prepare(Painter& painter) const {
  if (!interactable_) painter.fade(unusable);
  if (const float depth = sinks(); depth > 0)
    painter.place(Placement::at({0, -depth}));
  else if (isPressed() && object().get<Image>())
    painter.fade(pressedFlat);
  else if (isPointedAt(*this) && object().get<Image>())
    painter.fade(pointedFlat);
}

void Control::draw(Painter& painter) const {
  const BoxLook* const look = box();
  if (!look) return;
  const Rect area = rectangle().area();
  drawBox(painter, area, *look, sinks());
  if (color().a == 0 || !isPointedAt(*this)) return;
  painter.panel({area.x, area.y + look->edgeHeight, area.width, area.height - look->edgeHeight},
                {.fill = shown(Color().withAlpha(pointedLight)), .radius = look->radius});
}

}  // namespace engine
