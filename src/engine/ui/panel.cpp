/*
 * Draws the theme's box for the current style over the element's whole area, and announces only
 * real style changes.
 */
#include "engine/ui/panel.h"

namespace engine {

REGISTER(Panel)

void Panel::setStyle(const std::string& style) {
  if (style_ == style) return;
  style_ = style;
  contentChanged();
}

void Panel::draw(Painter& painter) const { drawBox(painter, rectangle().area(), *box()); }

}  // namespace engine
