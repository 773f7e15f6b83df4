// One of six places on the world map. It sleeps until its stage is won, then holds a super ball, and from then on
// somebody stands there with a mission for each week.
#pragma once

#include "core/base/game_object.h"
#include "engine/base/event.h"
#include "rewards/popup_reward.h"
#include "rules/missions.h"

struct StageReward;

class EventStage : public engine::Component {
  COMPONENT(EventStage, engine::Component)

  static inline engine::Event<int> OnClickEventStage;  // with its index, when it has a mission
  static inline engine::Event<> OnChangeMission;
  static constexpr auto& ClearStage = mission::giverStages;

  void UpdateData();
  void onEffect(bool on);
  static std::vector<PopupRewardItem::Reward> getRewardItem(const StageReward& reply);  // a card each
  void OnClick();
  OPERATIONS(OnClick)

  int Index = 0;  // also the slot of its mission
  engine::Ref<engine::Sprite> Rest, SuperBall;
  engine::Ref<engine::Image> Icon;
  GameObject RestEffect, SuperballEffect, MissionBoxEffect, Shadow;
  GameObject WeekMissionIcon, IconPlaying, IconBox, IconFinish;  // the badge, and what it shows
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
