// A box that shows one reward, with a button to confirm.
#pragma once

#include "core/base/game_object.h"
#include "core/ui/popup_panel.h"

class PopupPanelAlarm : public PopupPanel {
  COMPONENT(PopupPanelAlarm, PopupPanel)

  enum class KIND { gold, chip, super_ball, mod, item, spray, hero, skin, etc, banner };

  // `data` is the id of a thing, or an amount. `delaytime`: seconds until the box appears.
  static engine::Ref<PopupPanelAlarm> SHOW(const GameObject& parent, const std::string& title, const std::string& desc,
                                           KIND kind, int data, bool modal, float delaytime, Action action);
  void clickYes();
  OPERATIONS(clickYes)

  engine::Ref<engine::Text> TitleText, DescText, nameAndCountText;
  GameObject Reward;
  FIELDS(TitleText, DescText, nameAndCountText, Reward)

 private:
  void showReward(KIND kind, int data);

  Action YesFunc;
};
