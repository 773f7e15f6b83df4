// The support: the FAQ, the player's inquiries with their answers, and the form for a new one. Opened with
// `review`, it begins with a form for that.
#pragma once

#include <string>

#include "core/base/game_object.h"

class QuestionView : public engine::Component {
  COMPONENT(QuestionView, engine::Component)

  enum class SubView { FAQ = 0, List = 1, Detail = 2, Send = 3 };
  static constexpr const char* review = "review";

  // The one that holds a sub-view, or a row of it.
  static QuestionView& of(const engine::Component& part);

  void pushView(SubView view, const std::string& data = "");
  void popView();

  void onCreated() override;
};
