#include "core/ui/widgets/tool_tip_generator.h"

#include "core/ui/fade.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(ToolTipGenerator)

void ToolTipGenerator::onStarted() { Tooltip->getOrAdd<CanvasGroup>()->alpha = 0; }

void ToolTipGenerator::onDisabled() {
  stopAll();
  if (Tooltip) Tooltip->setActive(false);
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

void ToolTipGenerator::fade(float from, float to) {
  fading.stop();
  fading = start(glow(from, to));
}

Sequence ToolTipGenerator::glow(float _startAlpha, float _endAlpha) {
  const Ref<CanvasGroup> cg = Tooltip->getOrAdd<CanvasGroup>();
  cg->alpha = _startAlpha;
  co_await fadeTo(cg, _endAlpha, _totalTime);
  if (_endAlpha == 0) Tooltip->setActive(false);
}
