// The card of a research goal: its reward, its conditions, and the button for its current state.
#pragma once

#include <functional>
#include <string>

#include "core/base/game_object.h"
#include "research/research_conditions.h"
#include "research/research_script.h"

class ResearchPanel : public engine::Component {
  COMPONENT(ResearchPanel, engine::Component)

  // The action runs after the effect for a finished research.
  void SetData(const TableRow<ResearchScript>& research_script, std::function<void()> list_update_action);
  void UpdateData();
  void refresh();  // updates the card; conditions that the player has opened stay open
  bool IsComplete() const { return researchScript->isDone(); }
  bool IsSync() const;  // whether its list shows it
  int GetSortValue() const { return SortValue; }

  void OnClickResearchInfo();
  void OnClickDesc() { UpdateData(); }
  void OnClickReward();
  void OnClickResearchTrace();
  void OnClickResearchStart();
  void OnClickEquip();
  OPERATIONS(OnClickResearchInfo, OnClickDesc, OnClickReward, OnClickResearchTrace, OnClickResearchStart, OnClickEquip)

  engine::Ref<engine::Text> Title, DescText, ProgressText;
  engine::Ref<engine::Image> RewardMod, RewardItem, RewardHero, RewardSkin, RewardBanner;
  engine::Ref<engine::Gauge> Progress;
  GameObject RewardNone, RewardBallSuper, Desc, ResearchEffect, markImage;
  GameObject InfoButton, ResearchButton, TraceButton, CompleteButton, EquipButton;
  FIELDS(Title, DescText, ProgressText, RewardMod, RewardItem, RewardHero, RewardSkin, RewardBanner, Progress,
         RewardNone, RewardBallSuper, Desc, ResearchEffect, markImage, InfoButton, ResearchButton, TraceButton,
         CompleteButton, EquipButton)

  void onDisabled() override;

 private:
  void showReward();
  void showComplete();
  void showButton(const GameObject& button);
  void describe(const std::string& text);
  void setBannerDesc();
  engine::Sequence ShowResearchSucceed();

  static inline engine::Ref<ResearchPanel> linkedPanelForBanner;  // the panel of the banner in use
  TableRow<ResearchScript> researchScript;
  ResearchConditions conditions;
  std::function<void()> listUpdateAction;
  int SortValue = 0;
};
