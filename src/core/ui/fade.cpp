#include "core/ui/fade.h"

#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"

using namespace engine;

Sequence over(float seconds, std::function<void(float)> show) {
  const double began = gameClock().gameTime;
  show(0);
  for (float share = 0; share < 1;) {
    co_await nextFrame();
    const auto elapsed = float(gameClock().gameTime - began);
    share = elapsed < seconds ? elapsed / seconds : 1;
    show(share);
  }
}

Sequence fadeTo(Ref<CanvasGroup> group, float alpha, float seconds) {
  return over(seconds, [=, from = group->alpha](float share) { group->alpha = lerp(from, alpha, share); });
}
