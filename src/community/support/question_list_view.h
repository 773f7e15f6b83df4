// The inquiries that the player has sent, the newest first.
#pragma once

#include "core/base/game_object.h"

struct CustomerList;

class QuestionListView : public engine::Component {
  COMPONENT(QuestionListView, engine::Component)

  void OnClickButton();  // opens the form for a new inquiry
  void OnClickBackButton();
  OPERATIONS(OnClickButton, OnClickBackButton)

  engine::Ref<engine::List> Inquiries;
  GameObject NotHaveQeustion;
  FIELDS(Inquiries, NotHaveQeustion)

  void onCreated() override;
  void onEnabled() override;

 private:
  void ListChangeHandler(engine::Vec2 position);
  void requestNextPage();
  void pageCame(const CustomerList& reply);

  int page = 0, max_page = 0;  // the last page received, and the last that exists
  // Whether the last request failed. Then only pulling the list past its end repeats it, as scrolling would cause a
  // series of error messages.
  bool hasFailed = false;
};
