#include "engine/ui/scroll_view.h"

#include <algorithm>

#include "engine/draw/painter.h"
#include "engine/scene/clock.h"
#include "engine/ui/pointer.h"
#include "engine/ui/slider.h"

namespace engine {

REGISTER(ScrollView)

namespace {

constexpr float wheelStep = 60;     // units per notch
constexpr float resistance = 0.5f;  // factor for drags beyond an end
constexpr float slowing = 3;        // how fast a flick slows down, per second
constexpr float pullBack = 14;      // how fast the content returns from beyond an end, per second
constexpr float leastPull = 10;     // distance beyond an end that counts as a pull, in units
constexpr float leastSpeed = 8;     // speed at which the movement stops, in units per second

}  // namespace

std::optional<Anchor> ScrollView::anchorForChildren() const {
  if (horizontal_ && vertical_) return Anchor{{0, 1}, {0, 1}};
  return horizontal_ ? Anchor{{0, 0}, {0, 1}} : Anchor{{0, 1}, {1, 1}};
}

Ref<Rectangle> ScrollView::content() const {
  const Ref<SceneObject> first = object().child(0);
  return first ? first->rectangle() : nullptr;
}

float ScrollView::wantedWidth() const { return content() ? content()->wantedWidth() : 0; }
float ScrollView::wantedHeight(float width) const { return content() ? content()->wantedHeight(width) : 0; }

// The maximum of `offset`: how far the content can move to the left, and up.
Vec2 ScrollView::maxOffset() const {
  const Ref<Rectangle> inside = content();
  const Rect window = rectangle().inner();
  return inside ? glm::max(inside->size() - Vec2(window.width, window.height), Vec2(0)) : Vec2(0);
}

// How far the content has moved to the left, and up.
Vec2 ScrollView::offset() const {
  const Ref<Rectangle> inside = content();
  if (!inside) return Vec2(0);
  const Vec2 at(inside->object().localPosition());
  const Rect window = rectangle().inner(), area = inside->area();
  return {window.x - (at.x + area.x), at.y + area.top() - window.top()};
}

void ScrollView::setOffset(Vec2 offset) {
  const Ref<Rectangle> inside = content();
  if (!inside) return;
  const Rect window = rectangle().inner(), area = inside->area();
  SceneObject& sheet = inside->object();
  sheet.setLocalPosition({window.x - offset.x - area.x, window.top() + offset.y - area.top(), sheet.localPosition().z});
  follow();
}

Vec2 ScrollView::position() const {
  const Vec2 whole = maxOffset(), now = offset();
  return {whole.x > 0 ? clamp01(now.x / whole.x) : 0, whole.y > 0 ? 1 - clamp01(now.y / whole.y) : 1};
}

void ScrollView::setHorizontal(float share) {
  speed_ = Vec2(0);
  setOffset({maxOffset().x * share, offset().y});
}

void ScrollView::setVertical(float share) {
  speed_ = Vec2(0);
  setOffset({offset().x, maxOffset().y * (1 - share)});
}

void ScrollView::allow(bool horizontal, bool vertical) {
  horizontal_ = horizontal;
  vertical_ = vertical;
  rectangle().childrenChanged();
}

void ScrollView::onCreated() {
  for (int i = 1; i < object().childCount() && !scrollBar_; ++i) scrollBar_ = object().child(i)->get<ScrollBar>();
  if (!scrollBar_) return;
  bar_ = false;
  scrollBar_->changed.add(this, scrollBar_->isVertical() ? &ScrollView::setVertical : &ScrollView::setHorizontal);
}

void ScrollView::onDisabled() {
  speed_ = Vec2(0);
  dragged_ = false;
}

void ScrollView::follow() {
  const Vec2 now = position();
  if (scrollBar_ && content()) {
    const int axis = scrollBar_->isVertical() ? 1 : 0;
    const Rect window = rectangle().inner();
    scrollBar_->setHandle(Vec2(window.width, window.height)[axis] / std::max(1.f, content()->size()[axis]));
    scrollBar_->setValue(now[axis]);
  }
  const std::optional<Vec2> before = std::exchange(followed_, now);
  if (before && *before != now) moved(now);
}

void ScrollView::onDragBegin(const PointerEvent&) {
  dragged_ = true;
  pulled_ = false;
  speed_ = Vec2(0);
}

void ScrollView::onDrag(const PointerEvent& event) {
  Vec2 way = event.move * Vec2(horizontal_ ? -1 : 0, vertical_ ? 1 : 0);
  const Vec2 now = offset(), whole = maxOffset();
  for (int axis = 0; axis < 2; ++axis)
    if (now[axis] + way[axis] < 0 || now[axis] + way[axis] > whole[axis]) way[axis] *= resistance;
  const float time = std::max(gameClock().realFrameTime, 0.001f);
  speed_ = lerp(speed_, way / time, 0.5f);
  setOffset(now + way);
  const Vec2 beyond = now + way - glm::clamp(now + way, Vec2(0), whole);
  if (length(beyond) > leastPull && !std::exchange(pulled_, true)) tellOfPull(beyond);
}

void ScrollView::tellOfPull(Vec2 beyond) {
  if ((vertical_ ? beyond.y : beyond.x) > 0) pulledPastEnd();
}

void ScrollView::onDragEnd(const PointerEvent&) { dragged_ = false; }

void ScrollView::onScroll(const PointerEvent& event) {
  const Vec2 way = vertical_ ? Vec2(0, -event.wheel * wheelStep) : Vec2(-event.wheel * wheelStep, 0);
  speed_ = Vec2(0);
  const Vec2 wanted = offset() + way, within = glm::clamp(wanted, Vec2(0), maxOffset());
  setOffset(within);
  if (dot(wanted - within, way) > 0) tellOfPull(wanted - within);
}

// Continues the movement after a flick, and returns from beyond the ends.
void ScrollView::onFrame() {
  if (dragged_) return;
  const float time = gameClock().realFrameTime;
  const Vec2 now = offset(), within = glm::clamp(now, Vec2(0), maxOffset());
  if (now != within) {
    speed_ = Vec2(0);
    const Vec2 next = lerp(now, within, pullBack * time);
    setOffset(distance(next, within) < 0.5f ? within : next);
  } else if (length(speed_) > leastSpeed) {
    speed_ *= std::exp(-slowing * time);
    setOffset(now + speed_ * time);
  }
}

void ScrollView::drawOver(Painter& painter) const {
  const Rect area = rectangle().inner();
  const Vec2 whole = maxOffset(), size(area.width, area.height);
  if (!bar_ || (whole.x <= 0 && whole.y <= 0)) return;
  constexpr float thickness = 4, gap = 4;
  const BoxLook& look = theme().box("scrollBar");
  const auto line = [&](int axis) {
    const float part = std::max(24.f, size[axis] * size[axis] / (size[axis] + whole[axis]));
    const float start = (size[axis] - part) * position()[axis];
    const Rect bar = axis == 1 ? Rect{area.right() + gap, area.y + start, thickness, part}
                               : Rect{area.x + start, area.y - gap - thickness, part, thickness};
    painter.panel(bar, {.fill = look.fill, .radius = thickness / 2});
  };
  if (whole.y > 0 && vertical_) line(1);
  if (whole.x > 0 && horizontal_) line(0);
}

}  // namespace engine
