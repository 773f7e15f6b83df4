// What a player may aim at next: a grown hero, then the first battles and the first heroes of the research, then its
// later heroes. Each goal says how far it is, and leads there.
#pragma once

#include <functional>
#include <string>

#include "core/base/game_object.h"
#include "engine/base/event.h"

class GoalStatus : public engine::Component {
  COMPONENT(GoalStatus, engine::Component)

  void SetData(bool complete, const std::string& desc, std::function<void()> way);  // hidden without a text
  void OnClick();
  OPERATIONS(OnClick)

  GameObject CheckSign, Arrow;
  engine::Ref<engine::Text> Desc;
  FIELDS(CheckSign, Arrow, Desc)

 private:
  std::function<void()> go;  // none: it leads nowhere
};

class GoalsBoard : public engine::Component {
  COMPONENT(GoalsBoard, engine::Component)

  static inline engine::Event<const std::string&> OnUpdateTitleEvent;

  void updateGoals();
  bool Complete = false;  // no goal is left

  engine::Ref<GoalStatus> GoalStatus0, GoalStatus1, GoalStatus2, GoalStatus3;
  FIELDS(GoalStatus0, GoalStatus1, GoalStatus2, GoalStatus3)

  void onCreated() override;
  void onEnabled() override;
};
