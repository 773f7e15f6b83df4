// The panel beside the world map that tells of one of the week's missions, and pays for it.
#pragma once

#include "modes/campaign/world/map_panel.h"
#include "rules/missions.h"

class WorldMissionInfo : public MapPanel {
  COMPONENT(WorldMissionInfo, MapPanel)

  static inline engine::Event<> OnClose, OnChangeMission;
  static constexpr int DEFAULT_GOLD = mission::weeksGold, DEFAULT_CHIP = mission::weeksChips;

  void Init(int slot);  // opens it, unless the slot has no mission
  void refresh() {
    if (isOpen()) Init(index);
  }
  void OnClickReward();
  OPERATIONS(OnClickReward)

  // The challenges that are won in ten stages, one after the other; 10 for all nine.
  static int getChallengeLevel();

  engine::Ref<engine::Image> Npc;
  engine::Ref<engine::Text> NpcName, MissionTitle, RewardGold, RewardChip, ChallengeLevel, AddReward;
  engine::Ref<engine::Gauge> Progress;
  GameObject ReceiveButton, ReceiveCompleteButton, RunningText;
  FIELDS(Npc, NpcName, MissionTitle, RewardGold, RewardChip, ChallengeLevel, AddReward, Progress, ReceiveButton,
         ReceiveCompleteButton, RunningText)

 private:
  void onClosing() override { OnClose(); }
  void showReward() const;

  int index = 0;
};
