// The inquiries that the player has sent, the newest first.
#pragma once

#include "core/base/game_object.h"

struct CustomerList;

class QuestionListView : public engine::Component {
  COMPONENT(QuestionListView, engine::Component)

  void OnClickButton();  // to the form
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

  int page = 0, max_page = 0;  // the last that came, and the last there is
  bool hasFailed = false;      // then only a pull asks again, or a rolling list would bring box after box
};
