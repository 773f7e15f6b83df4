// The support's view: the FAQ, the player's inquiries with their answers, and the form for a new one. Opened with the
// data `review`, it shows the form for a review of the game.
#pragma once

#include <string>

#include "core/base/game_object.h"

class QuestionView : public engine::Component {
  COMPONENT(QuestionView, engine::Component)

  enum class SubView { FAQ = 0, List = 1, Detail = 2, Send = 3 };
  static constexpr const char* review = "review";

  // Returns the view that contains this sub-view or row.
  static QuestionView& of(const engine::Component& part);

  void pushView(SubView view, const std::string& data = "");
  void popView();

  void onCreated() override;
};
