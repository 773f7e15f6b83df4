#include "lobby/options/setting_option.h"

#include "core/ui/ignore_clicks.h"
#include "core/ui/tab_bar.h"
#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"

using namespace engine;

REGISTER(SettingOption)

namespace {

constexpr float fadeTime = 0.5f;  // seconds

}  // namespace

void SettingOption::onEnabled() {
  Tabs->select(0);
  opening = start(fade(true));
}

void SettingOption::close() {
  if (closing.running()) return;
  IgnoreClicks::ON(*this, fadeTime);
  opening.stop();
  closing = start(fade(false));
}

Sequence SettingOption::fade(bool isIn) {
  const Ref<CanvasGroup> group = object().get<CanvasGroup>();
  const float from = isIn ? 0 : group->alpha;  // the back key may close them while they open
  for (float time = 0; time < fadeTime; time += gameClock().frameTime) {
    group->alpha = lerp(from, float(isIn), time / fadeTime);
    co_await nextFrame();
  }
  group->alpha = isIn;
  if (isIn) co_return;
  Tabs->select(0);  // the account's page hears that the options close, not only that another is looked at
  object().setActive(false);
}
