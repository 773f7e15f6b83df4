#include "engine/ui/graphic.h"

#include "engine/draw/diorama.h"
#include "engine/draw/painter.h"
#include "engine/scene/clock.h"

namespace engine {

REGISTER(Graphic)

namespace {

double now(TimeKind time) { return time == TimeKind::Game ? gameClock().gameTime : gameClock().realTime; }

}  // namespace

float Graphic::alpha() const {
  if (!fade_) return alpha_;
  const double passed = now(fade_->time) - fade_->start;
  alpha_ = passed >= double(fade_->seconds) ? fade_->to : lerp(fade_->from, fade_->to, float(passed) / fade_->seconds);
  if (alpha_ == fade_->to) fade_.reset();
  return alpha_;
}

void Graphic::fade(float to, float seconds, TimeKind time) { fade_ = Fade{alpha(), to, now(time), seconds, time}; }

bool Graphic::isHit(Vec2) const { return activeAndEnabled() && takesPointer(); }

Color Graphic::shown(Color color) const {
  color.a *= alpha();
  if (!material_) return color;
  color = color * material_->coloring().tint;
  if (!isGrey()) return color;
  const float light = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
  return {light, light, light, color.a};
}

void Graphic::drawBox(Painter& painter, Rect area, const BoxLook& look, float sunk) const {
  painter.panel({area.x, area.y + sunk, area.width, area.height - sunk}, {.fill = shown(color()),
                                                                          .radius = look.radius,
                                                                          .line = shown(look.line),
                                                                          .lineWidth = look.lineWidth,
                                                                          .edge = shown(look.edge),
                                                                          .edgeHeight = look.edgeHeight - sunk,
                                                                          .shadow = shown(look.shadowColor),
                                                                          .shadowSize = look.shadow});
}

}  // namespace engine
