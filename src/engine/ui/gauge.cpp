#include "engine/ui/gauge.h"

#include "engine/draw/painter.h"

namespace engine {

REGISTER(Gauge)

void Gauge::draw(Painter& painter) const {
  const Rect area = rectangle().inner();
  const float radius = std::min(area.width, area.height) / 2;
  painter.panel(area, {.fill = shown(theme().box("gauge").edge), .radius = radius});
  if (fill() <= 0) return;
  // Values just above 0 are shown as a dot.
  const float length = std::max(area.width * fill(), 2 * radius);
  painter.panel({area.x, area.y, length, area.height}, {.fill = shown(color()), .radius = radius});
}

}  // namespace engine
