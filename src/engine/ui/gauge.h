// Bar that shows a value from 0 to 1, such as hit points or progress.
#pragma once

#include "engine/ui/image.h"

namespace engine {

class Gauge : public Image {
  COMPONENT(Gauge, Image)

  float wantedWidth() const override { return 100; }
  float leastWidth() const override { return 24; }
  float wantedHeight(float) const override { return 12; }
  void draw(Painter& painter) const override;

 protected:
  Color usualColor() const override { return theme().box("gauge").fill; }
};

}  // namespace engine
