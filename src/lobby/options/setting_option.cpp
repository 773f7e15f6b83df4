#include "lobby/options/setting_option.h"

#include "core/ui/fade.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/tab_bar.h"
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
  if (isIn) group->alpha = 0;
  co_await fadeTo(group, isIn, fadeTime);
  if (isIn) co_return;
  Tabs->select(0);  // shows the account's page, which cancels a pending move when it is hidden with its parent
  object().setActive(false);
}
