// Box for messages by the operators: a title and any number of lines. `openMail` adds a mail's attachments. The button
// and the back key close the box and run the action.
#pragma once

#include "core/base/game_object.h"
#include "core/ui/popup_panel.h"

class PopupMessageGM : public PopupPanel {
  COMPONENT(PopupMessageGM, PopupPanel)
  using Box = engine::Ref<PopupMessageGM>;

  // `IsBackCloseButton`: a touch outside the box closes it without running the action.
  static Box SHOW(const GameObject& parent, const std::string& title, const std::string& contents, bool modal,
                  Action action, bool IsBackCloseButton);

  void clickReward();
  OPERATIONS(clickReward)

  engine::Ref<engine::Text> Sender, ButtonLabel;
  engine::Ref<engine::Button> BackButton;
  GameObject ScrollContent;
  engine::Ref<engine::Text> DescTextPrototype;  // template of a line
  GameObject ResourcesGroup, Resource;          // the list of attachments, and the template of an attachment
  FIELDS(Sender, ButtonLabel, BackButton, ScrollContent, DescTextPrototype, ResourcesGroup, Resource)

 private:
  void setDesc(const std::string& text);

  Action actionFunc;
};
