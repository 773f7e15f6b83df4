// The options of the lobby. Each page is a component with a template; SettingOption.template has its tab and names its
// template.
#pragma once

#include "core/base/game_object.h"

class TabBar;

class SettingOption : public engine::Component {
  COMPONENT(SettingOption, engine::Component)

  void close();
  void showAccount();  // also before the options are hidden, as its page then cancels a pending move
  OPERATIONS(close, showAccount)

  engine::Ref<TabBar> Tabs;
  FIELDS(Tabs)

  void onEnabled() override { showAccount(); }
};
