// The player's next goals: first a hero with rank 10 and one with tech 10, then the first battles and the first heroes
// from research, then the later heroes. A press on a goal opens its screen, if it has one yet.
#pragma once

#include <functional>
#include <string>

#include "core/base/game_object.h"
#include "engine/base/event.h"

class GoalStatus : public engine::Component {
  COMPONENT(GoalStatus, engine::Component)

  void SetData(bool complete, const std::string& desc, std::function<void()> way);  // empty desc: hides the row
  void OnClick();
  OPERATIONS(OnClick)

  GameObject CheckSign, Arrow;
  engine::Ref<engine::Text> Desc;
  FIELDS(CheckSign, Arrow, Desc)

 private:
  std::function<void()> go;  // empty: the goal leads nowhere
};

class GoalsBoard : public engine::Component {
  COMPONENT(GoalsBoard, engine::Component)

  static inline engine::Event<const std::string&> OnUpdateTitleEvent;

  void updateGoals();
  bool Complete = false;  // all goals are reached

  engine::Ref<GoalStatus> GoalStatus0, GoalStatus1, GoalStatus2, GoalStatus3;
  FIELDS(GoalStatus0, GoalStatus1, GoalStatus2, GoalStatus3)

  void onCreated() override;
  void onEnabled() override;
};
