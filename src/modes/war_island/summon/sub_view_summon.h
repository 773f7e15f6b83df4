// The war island's page for raids: the player chooses a grade and summons the boss, sees its condition, or gives it up.
#pragma once

#include <string>

#include "modes/war_island/hub/war_island_view.h"
#include "rules/grades.h"

class SubViewSummon : public WarIslandPage {
  COMPONENT(SubViewSummon, WarIslandPage)

  static constexpr auto RANK_STR = summonGrades;

  void OnClickRankDown();
  void OnClickRankUp();
  void OnClickSummonInit();
  void OnClickEnvironment();
  OPERATIONS(OnClickRankDown, OnClickRankUp, OnClickSummonInit, OnClickEnvironment)

  GameObject SuperMonsters;  // has a child for each boss, named like its model
  GameObject DarkImage, LockImage, envRankingPanel;
  engine::Ref<engine::Button> RankDown, RankUp;
  engine::Ref<engine::Button> SummonButton, GiveUpButton;  // only one of them is shown
  engine::Ref<engine::Text> SummonText, EnvironmentDesc, WeaknessDesc, FellowshipSummonText, LockText;
  engine::Ref<engine::Image> EnvironmentImage;
  FIELDS(SuperMonsters, RankDown, RankUp, DarkImage, LockImage, envRankingPanel, SummonButton, GiveUpButton, SummonText,
         EnvironmentDesc, WeaknessDesc, FellowshipSummonText, LockText, EnvironmentImage)

  void onCreated() override;
  void onEnabled() override;

 private:
  void showProgress();
  void updateSuperMonster(bool isSummoned);
  void showBoss(bool isSummoned);
  engine::Sequence playParts(GameObject boss) const;
  void updateEnviroment() const;
  void updateWeakness() const;
  bool isGradeOpen() const;
  std::string lockText() const;

  int selectedRank = 0;
  std::string shownBoss;  // what `showBoss` has shown since the page was opened
  engine::SequenceHandle revealing;
};

// Shows the hit points of one part of the summoned boss.
class SuperMonsterPartPanel : public engine::Component {
  COMPONENT(SuperMonsterPartPanel, engine::Component)

  int PartIndex = 0;  // 0: the core
  engine::Ref<engine::Text> InfoTitle, InfoDesc1, InfoDesc2;
  GameObject Piece;  // the part's picture on that of the boss
  FIELDS(PartIndex, InfoTitle, InfoDesc1, InfoDesc2, Piece)

  void onEnabled() override;
};
