#include "heroes/combine/hold_gauge.h"

#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/panel.h"

using namespace engine;

REGISTER(HoldGauge)

namespace {

constexpr float fillSpeed = 1, drainSpeed = 2;  // share of the bar per second

}  // namespace

void HoldGauge::setUsable(bool usable) {
  isUsable = usable;
  isHeld &= usable;
  object().get<Panel>()->setStyle(usable ? "next" : "button");
}

void HoldGauge::onFrame() {
  Gauge->setFill(Gauge->fill() + gameClock().frameTime * (isHeld ? fillSpeed : -drainSpeed));
  if (Gauge->fill() < 1) return;
  empty();
  callAll(action);
}

void HoldGauge::empty() {
  isHeld = false;
  Gauge->setFill(0);
}
