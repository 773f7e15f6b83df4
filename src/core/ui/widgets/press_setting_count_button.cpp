#include "core/ui/widgets/press_setting_count_button.h"

using namespace engine;

Sequence PressSettingCountButton::TouchStart(std::function<void()> action) {
  action();
  for (float delay = touchDelay;; delay = touchActionDelay) {
    co_await seconds(delay);
    action();
  }
}
