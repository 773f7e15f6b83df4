#include "core/ui/widgets/tool_tip_generator.h"

#include "core/ui/fade.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(ToolTipGenerator)

void ToolTipGenerator::onStarted() { hide(); }

void ToolTipGenerator::onDisabled() {
  stopAll();
  if (Tooltip) hide();
}

void ToolTipGenerator::hide() {
  Tooltip->getOrAdd<CanvasGroup>()->alpha = 0;
  Tooltip->setActive(false);
}

void ToolTipGenerator::onPointerDown(const PointerEvent&) {
  if (content) contentT->setText(*content);
  holding = start(hold());
}

void ToolTipGenerator::onPointerUp(const PointerEvent&) {
  holding.stop();
  FadeOut();
}

Sequence ToolTipGenerator::hold() {
  co_await seconds(touchTime);
  Tooltip->setActive(true);
  Tooltip->setPosition(object().child(0)->position());
  FadeIn();
}

void ToolTipGenerator::fade(float to) {
  fading.stop();
  fading = start(glow(to));
}

Sequence ToolTipGenerator::glow(float to) {
  co_await fadeTo(Tooltip->get<CanvasGroup>(), to, _totalTime);
  if (to == 0) hide();
}
