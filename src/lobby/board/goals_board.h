// The player's next goals: first a hero with rank 10 and one with tech 10, then the first battles and the first heroes
// from research, then the later heroes.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "engine/base/event.h"

class GoalStatus : public engine::Component {
  COMPONENT(GoalStatus, engine::Component)

  void SetData(bool complete, const std::string& desc);  // empty desc: hides the row

  GameObject CheckSign;
  engine::Ref<engine::Text> Desc;
  FIELDS(CheckSign, Desc)
};

class GoalsBoard : public engine::Component {
  COMPONENT(GoalsBoard, engine::Component)

  static inline engine::Event<const std::string&> OnUpdateTitleEvent;

  void updateGoals();
  bool Complete = false;                   // all goals are reached
  int heroRankHigh = 0, heroTechHigh = 0;  // the highest levels of any hero so far

  engine::Ref<GoalStatus> GoalStatus0, GoalStatus1, GoalStatus2, GoalStatus3;
  FIELDS(GoalStatus0, GoalStatus1, GoalStatus2, GoalStatus3)

  void onEnabled() override;
};
