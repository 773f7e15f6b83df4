// The panel in which the player plans a hero's new rank, for gold, and tech, for chips; the screen previews the result.
// Heroes with 50 in both are overclocked instead, one step at a time; a step can fail.
#pragma once

#include "heroes/hero/hero_sub_panel.h"

class HeroUpgradePanel : public HeroSubPanel {
  COMPONENT(HeroUpgradePanel, HeroSubPanel)

  static bool isFullyUpgraded(const HeroData& hero);

  void OnClickRankUp();
  void OnClickRankDown();
  void OnClickTechUp();
  void OnClickTechDown();
  void OnClickRankOverclock();
  void OnClickTechOverclock();
  OPERATIONS(OnClickRankUp, OnClickRankDown, OnClickTechUp, OnClickTechDown, OnClickRankOverclock, OnClickTechOverclock)
  void OnClickApply() override;
  void heroShown() override;

  std::vector<GameObject> UpgradeUI, OverclockUI;
  engine::Ref<engine::Text> Title, RankPlan, RankGain, TechPlan, GoldText, ChipText, OverclockHint;
  engine::Ref<engine::Button> RankUp, RankDown, TechUp, TechDown, RankOverclock, TechOverclock, Apply;
  FIELDS(UpgradeUI, OverclockUI, Title, RankPlan, RankGain, TechPlan, GoldText, ChipText, OverclockHint, RankUp,
         RankDown, TechUp, TechDown, RankOverclock, TechOverclock, Apply)

 private:
  void reset() override;
  void planRank(int rank, int tech);
  void planTech(int rank, int tech);
  void showPlan();
  int gold() const;
  int chips() const;
  bool mayApply() const;

  void upgrade();
  void overclock();

  int newRank = 0, newTech = 0;
};
