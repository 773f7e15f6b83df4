#include "core/ui/variable_screen.h"

#include <algorithm>
#include <utility>

#include "core/ui/ignore_clicks.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

using namespace engine;

REGISTER(VariableScreen)

void VariableScreen::onCreated() {
  cg = object().getOrAdd<CanvasGroup>();
  cg->alpha = 0;
  if (const GameObject first = object().child(0)) Back = first->getInChildren<Graphic>();
}

void VariableScreen::onEnabled() {
  isDone = false;
  cg->touch = true;
  cg->alpha = std::max(cg->alpha, startAlpha);
  FadeIn();
  if (waitTime == 0) return;
  start([this]() -> Sequence {
    co_await realSeconds(waitTime);
    Done();
  });
}

void VariableScreen::onDisabled() { cg->alpha = 0; }

void VariableScreen::onFrame() {
  if (waitTime != 0 && input().pointerWentDown()) Done();
}

void VariableScreen::Show() {
  if (isDone) {
    const float seen = cg->alpha;
    object().setActive(false);
    cg->alpha = seen;
  }
  object().setActive(true);
}

void VariableScreen::Done() {
  if (!object().activeInTree()) return SetOff();
  if (std::exchange(isDone, true)) return;
  cg->touch = false;
  if (isShielded) IgnoreClicks::ON(*this, _totalTime);
  FadeOut();
}

void VariableScreen::SetOff() { object().setActive(false); }

void VariableScreen::fade(float to) {
  coGlow.stop();
  coGlow = start(glow(to));
}

Sequence VariableScreen::glow(float to) {
  const float from = cg->alpha;
  for (float time = 0;; time += gameClock().realFrameTime) {
    const float alpha = lerp(from, to, time / _totalTime);
    cg->alpha = alpha;
    if (Back) Back->setAlpha(alpha * backMaxAlpha);
    if (alpha == to) break;
    co_await nextFrame();
  }
  if (to > 0) co_return;
  callAll(gone);
  SetOff();
}
