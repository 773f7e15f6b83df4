#include "engine/ui/slider.h"

#include "engine/draw/painter.h"

namespace engine {

REGISTER(ScrollBar)
REGISTER(Slider)

namespace {

constexpr float knob = 28, groove = 10;
constexpr float shortestHandle = 24;

Vec2 localPoint(const Control& control, const PointerEvent& event) {
  return Vec2(control.object().toLocal(Vec3(event.position, 0)));
}

}  // namespace

void Slider::setValue(float value) {
  value = std::clamp(whole_ ? std::round(value) : value, min_, std::max(min_, max_));
  if (value_ == value) return;
  value_ = value;
  const Ref<Slider> self(this);
  callAll(change_, value);
  if (self) changed(value);
}

void Slider::follow(const PointerEvent& event) {
  if (!isUsable()) return;
  const Rect area = rectangle().area();
  const float way = std::max(1.f, area.width - knob);
  setValue(lerp(min_, max_, (localPoint(*this, event).x - area.x - knob / 2) / way));
}

void Slider::onPointerDown(const PointerEvent& event) {
  Control::onPointerDown(event);
  follow(event);
}

void Slider::onPointerUp(const PointerEvent& event) {
  Control::onPointerUp(event);
  if (!isUsable()) return;
  released(value_);
}

void Slider::draw(Painter& painter) const {
  const BoxLook& look = *box();
  const Rect area = rectangle().area();
  const float share = max_ > min_ ? (value_ - min_) / (max_ - min_) : 0;
  const Vec2 center(area.x + knob / 2 + (area.width - knob) * share, area.center().y);
  const Rect track{area.x, center.y - groove / 2, area.width, groove};
  painter.panel(track, {.fill = shown(look.edge), .radius = groove / 2});
  painter.panel({track.x, track.y, center.x - track.x, groove}, {.fill = shown(color()), .radius = groove / 2});
  painter.disc(center, knob / 2, shown(look.line));
}

void ScrollBar::setValue(float value) {
  value = clamp01(value);
  if (std::abs(value_ - value) < 1e-5f) return;  // the scroll view sets the value again, rounded
  value_ = value;
  changed(value);
}

void ScrollBar::onPointerDown(const PointerEvent& event) {
  Control::onPointerDown(event);
  onDrag(event);
}

// Moves the middle of the handle to the pointer.
void ScrollBar::onDrag(const PointerEvent& event) {
  if (!isUsable()) return;
  const Rect area = rectangle().area();
  const Vec2 point = localPoint(*this, event) - Vec2(area.x, area.y);
  const float length = vertical_ ? area.height : area.width, part = length * handle_;
  setValue(((vertical_ ? point.y : point.x) - part / 2) / std::max(1.f, length - part));
}

void ScrollBar::draw(Painter& painter) const {
  const Rect area = rectangle().area();
  const float radius = std::min(area.width, area.height) / 2;
  painter.panel(area, {.fill = shown(box()->edge), .radius = radius});
  const float length = vertical_ ? area.height : area.width, part = std::max(length * handle_, shortestHandle);
  const float start = (length - part) * value_;
  painter.panel(
      vertical_ ? Rect{area.x, area.y + start, area.width, part} : Rect{area.x + start, area.y, part, area.height},
      {.fill = shown(color()), .radius = radius});
}

}  // namespace engine
