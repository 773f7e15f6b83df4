#include "lobby/options/setting_option.h"

#include "core/ui/ignore_clicks.h"
#include "core/ui/tab_bar.h"
#include "core/ui/variable_screen.h"

REGISTER(SettingOption)

void SettingOption::close() {
  const engine::Ref<VariableScreen> screen = object().get<VariableScreen>();
  if (!screen->isLeaving()) IgnoreClicks::ON(*this, screen->_totalTime);
  screen->Done();
}

void SettingOption::showAccount() { Tabs->select(0); }
