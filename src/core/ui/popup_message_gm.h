// The box for what the operators write: a title and any number of lines; openMail adds what is attached to a mail. Its
// button, and the back key, close it and do what the caller wants.
#pragma once

#include "core/base/game_object.h"
#include "core/ui/popup_panel.h"

class PopupMessageGM : public PopupPanel {
  COMPONENT(PopupMessageGM, PopupPanel)
  using Box = engine::Ref<PopupMessageGM>;

  // `IsBackCloseButton`: a touch beside the box closes it, without the action.
  static Box SHOW(const GameObject& parent, const std::string& title, const std::string& contents, bool modal,
                  Action action, bool IsBackCloseButton);

  void clickReward();
  OPERATIONS(clickReward)

  engine::Ref<engine::Text> Sender, ButtonLabel;
  engine::Ref<engine::Button> BackButton;
  GameObject ScrollContent;
  engine::Ref<engine::Text> DescTextPrototype;  // of one line
  GameObject ResourcesGroup, Resource;          // what is attached, and the pattern of one such thing
  FIELDS(Sender, ButtonLabel, BackButton, ScrollContent, DescTextPrototype, ResourcesGroup, Resource)

 private:
  void setDesc(const std::string& text);

  Action actionFunc;
};
