// The island's page of the raids: the player picks a grade and summons the boss, sees its wounds, or gives it up.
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

  GameObject SuperMonsters;  // a child for each boss, by its model's name
  GameObject RankDown, RankUp, DarkImage, LockImage, envRankingPanel;
  engine::Ref<engine::Button> SummonButton, GiveUpButton;  // one at a time
  engine::Ref<engine::Text> SummonText, EnvironmentDesc, WeaknessDesc, FellowshipSummonText, LockText;
  engine::Ref<engine::Image> EnvironmentImage;
  FIELDS(SuperMonsters, RankDown, RankUp, DarkImage, LockImage, envRankingPanel, SummonButton, GiveUpButton, SummonText,
         EnvironmentDesc, WeaknessDesc, FellowshipSummonText, LockText, EnvironmentImage)

  void onCreated() override;
  void onEnabled() override;

 private:
  void showProgress();
  void updateSuperMonster();
  void showBoss(bool isSummoned);
  engine::Sequence playParts(GameObject boss) const;
  void updateEnviroment() const;
  void updateWeakness() const;
  bool isGradeOpen() const;
  std::string lockText() const;

  int selectedRank = 0;
  engine::SequenceHandle revealing;
};

// What is left of one part of the summoned boss.
class SuperMonsterPartPanel : public engine::Component {
  COMPONENT(SuperMonsterPartPanel, engine::Component)

  int PartIndex = 0;  // 0 is the core
  engine::Ref<engine::Text> InfoTitle, InfoDesc1, InfoDesc2;
  GameObject Piece;  // its picture on the boss's
  FIELDS(PartIndex, InfoTitle, InfoDesc1, InfoDesc2, Piece)

  void onEnabled() override;
};
