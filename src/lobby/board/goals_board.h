// What a player may aim at next: a grown hero, the first heroes of the research, the later ones, and then whatever each
// mode still holds.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "engine/base/event.h"

class GoalStatus : public engine::Component {
  COMPONENT(GoalStatus, engine::Component)

  void SetData(bool complete, const std::string& desc);  // hidden without a text

  GameObject CheckSign;
  engine::Ref<engine::Text> Desc;
  FIELDS(CheckSign, Desc)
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

 private:
  int heroRankHigh = 0, heroTechHigh = 0;  // they only grow
};
