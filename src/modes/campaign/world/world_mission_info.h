// The sidebar of the world map that describes one of the week's missions, and pays its reward.
#pragma once

#include "modes/campaign/world/map_panel.h"
#include "rules/missions.h"

class WorldMissionInfo : public MapPanel {
  COMPONENT(WorldMissionInfo, MapPanel)

  static inline engine::Event<> OnClose, OnChangeMission;
  static constexpr int DEFAULT_GOLD = mission::weeksGold, DEFAULT_CHIP = mission::weeksChips;

  void Init(int slot);  // opens the panel, unless the slot has no mission
  void refresh() {
    if (isOpen()) Init(index);
  }
  void OnClickReward();
  OPERATIONS(OnClickReward)

  // Returns the highest challenge level up to which the player has won every level in ten stages each; 10 if that is
  // true of all nine levels.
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
