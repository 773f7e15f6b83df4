// The war island: a map with a button for each of its modes, and the fellowships. The modes' pages share one start
// panel.
#pragma once

#include <functional>
#include <string>

#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"

class FellowshipButton;
class HeroLineupController;
class UIView;

class WarIslandView : public engine::Component {
  COMPONENT(WarIslandView, engine::Component)

  enum View { Main = 0, Defence = 1, Summon = 2, Conquest = 3, Competition = 4 };

  static bool isChallenge10Clear(int challengeNo);
  // Text for the number of battles left today.
  static std::string playsLeftText(int played, int most);

  void OnClickDefence();
  void OnClickSummon();
  void OnClickConquest();
  void OnClickCompetition();
  void OnClickFellowshipSummon();
  void OnClicFellowshipDefence();
  void OnClicFellowshipConquestCompetition();
  OPERATIONS(OnClickDefence, OnClickSummon, OnClickConquest, OnClickCompetition, OnClickFellowshipSummon,
             OnClicFellowshipDefence, OnClicFellowshipConquestCompetition)

  void UpdateFellowshipSummon() const;
  void UpdateFellowshipDefence() const;
  void UpdateFellowshipConquestCompetition() const;

  engine::Ref<UIView> uiview;
  engine::Ref<engine::Text> DefenceText, SummonText, ClanText;
  engine::Ref<engine::Image> SummonImage;
  engine::Ref<HeroLineupController> LineupController;  // the start panel; pages show it, and hide it when they close
  engine::Ref<FellowshipButton> FellowshipSummonButton, FellowshipDefenceButton, FellowshipCompetitionButton;
  GameObject JoeImage, DefenceAprilFoolLuluImage, KarenImage, SummonAprilFoolLuluImage;
  FIELDS(DefenceText, SummonText, ClanText, SummonImage, LineupController, FellowshipSummonButton,
         FellowshipDefenceButton, FellowshipCompetitionButton, JoeImage, DefenceAprilFoolLuluImage, KarenImage,
         SummonAprilFoolLuluImage)

  void onCreated() override;
  void onEnabled() override;

 private:
  void InitAction(const std::string& data);
  void showProgress();
  void showStandings() const;
  void open(View page, LineupManager::KIND kind) const;
  void showHosts() const;
  void claimFellowship(int kind, int level, int exp, void (WarIslandView::*update)() const);
};

// Base of the island's pages.
class WarIslandPage : public engine::Component {
  COMPONENT(WarIslandPage, engine::Component)

  void onDisabled() override;

 protected:
  engine::Ref<WarIslandView> island() const;
  void showStartPanel(bool isOn) const;
};

class SubViewCompetition : public WarIslandPage {
  COMPONENT(SubViewCompetition, WarIslandPage)

  void onEnabled() override { showStartPanel(true); }
};

// Shows one mode's page by itself, without the island's map. Not used: the game opens the pages through WarIslandView.
class WarIslandSubViews : public engine::Component {
  COMPONENT(WarIslandSubViews, engine::Component)

  void ShowSubView(LineupManager::KIND lineup_kind, std::function<void()> close_action);

  engine::Ref<HeroLineupController> LineupController;
  GameObject DefenceView, SummonView, ConquestView, CompetitionView;
  FIELDS(LineupController, DefenceView, SummonView, ConquestView, CompetitionView)
};
