#include "lobby/options/setting_option.h"

#include "core/ui/tab_bar.h"
#include "core/ui/variable_screen.h"

REGISTER(SettingOption)

void SettingOption::close() { object().get<VariableScreen>()->Done(); }
void SettingOption::showAccount() { Tabs->select(0); }
