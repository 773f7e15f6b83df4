// One of six persons on the world map. The place is inactive until its stage is won, then offers a super ball, and
// after that a mission each week.
#pragma once

#include "core/base/game_object.h"
#include "engine/base/event.h"
#include "rewards/popup_reward.h"
#include "rules/missions.h"

struct StageReward;

class EventStage : public engine::Component {
  COMPONENT(EventStage, engine::Component)

  static inline engine::Event<int> OnClickEventStage;  // sent with the index if the person has a mission
  static inline engine::Event<> OnChangeMission;
  static constexpr auto& ClearStage = mission::giverStages;

  void UpdateData();
  void onEffect(bool on);
  static std::vector<PopupRewardItem::Reward> getRewardItem(const StageReward& reply);  // one card for each reward
  void OnClick();
  OPERATIONS(OnClick)

  int Index = 0;  // index of the place, and slot of its mission
  engine::Ref<engine::Sprite> Rest, SuperBall;
  engine::Ref<engine::Image> Icon;
  GameObject RestEffect, SuperballEffect, MissionBoxEffect, Shadow;
  // The badge for the mission, and its pictures for the mission's states.
  GameObject WeekMissionIcon, IconPlaying, IconBox, IconFinish;
  FIELDS(Index, Rest, SuperBall, (Icon, "Figure"), RestEffect, SuperballEffect, MissionBoxEffect, Shadow,
         WeekMissionIcon, IconPlaying, IconBox, IconFinish)

 private:
  enum class State { Resting, Ball, Idle, Mission };
  State state() const;
  int stageId() const { return ClearStage.at(std::size_t(Index)); }
  void showMission() const;
  void takeBall();

  bool isEffectOn = true;
};
