// The questions that players often ask, one kind at a time.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class QuestionFAQView : public engine::Component {
  COMPONENT(QuestionFAQView, engine::Component)

  void OnClickListButton();
  void OnClickSendViewButton();
  OPERATIONS(OnClickListButton, OnClickSendViewButton)

  GameObject MenuGroup, MenuItem;
  engine::Ref<engine::List> ItemContent;
  FIELDS(MenuGroup, MenuItem, ItemContent)

  void onCreated() override;

 private:
  void choose(int position);

  int toggleIndex = -1;
};
