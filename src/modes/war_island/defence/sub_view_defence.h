// The war island's page for the defence: the player's progress, and the next boss.
#pragma once

#include "modes/war_island/hub/war_island_view.h"

// A page whose labels and picture are refreshed whenever it is enabled: showProgress writes the
// player's progress and hands the next boss round to initBossInfo, which finds the boss and leaves
// its display to showBoss.
class StageUnitScript;

class SubViewDefence : public WarIslandPage {
  COMPONENT(SubViewDefence, WarIslandPage)

  static int calculrationBossRound(int startRound);

  void OnClickEnvironment();
  OPERATIONS(OnClickEnvironment)

  engine::Ref<engine::Text> DefenceText, StartText, FellowshipDefenceText;
  engine::Ref<engine::Text> BossTitle, BossDesc, BossATKType, BossResistanceType, BossSkill3, BossSkill4;
  engine::Ref<engine::Image> BossImage;
  FIELDS(DefenceText, StartText, FellowshipDefenceText, BossTitle, BossDesc, BossATKType, BossResistanceType,
         BossSkill3, BossSkill4, BossImage)

  void onCreated() override;
  void onEnabled() override;

 private:
  void showProgress();
  // Changes nothing if the round has no boss in its first wave.
  void initBossInfo(int bossRound) const;
  void showBoss(const StageUnitScript& boss, int rank) const;
};
