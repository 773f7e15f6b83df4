// The panel of one hero's exploration, from the choice of its length to its reward.
#pragma once

#include <functional>
#include <vector>

#include "core/base/game_object.h"

class HeroExplorationPanel : public engine::Component {
  COMPONENT(HeroExplorationPanel, engine::Component)

  enum EXPLORATION_PANEL_KIND { DEFAULT = 0, EXPLORATION_QUESTION = 1, ON = 2, CANCEL_QUESTION = 3, REWARD = 4 };

  void SetData(int hero_id);
  void SetOnExploration();  // shows whether the hero is here, away or back
  void CheckGold() const;   // marks unaffordable explorations red and disables their buttons
  std::function<void(int hero_id)>
      UpdateEvent;                    // called when the hero has left, was called back, or its reward was collected
  std::function<void()> ReturnEvent;  // called when the countdown has ended

  void OnClickStartButton(int distance);
  void OnClickStartOKButton() { send(selectedDistance); }
  void OnClickStartCancelButton() { SetDownPanel(DEFAULT); }
  void OnClickStopButton();
  void OnClickStopOKButton();
  void OnClickStopCancelButton() { SetOnExploration(); }
  void OnClickRewardButton();
  OPERATIONS(OnClickStartButton, OnClickStartOKButton, OnClickStartCancelButton, OnClickStopButton, OnClickStopOKButton,
             OnClickStopCancelButton, OnClickRewardButton)

  engine::Ref<engine::Image> HeroImage;
  engine::Ref<engine::Text> HeroName, TimeText, QuestionText;
  std::vector<GameObject> DownPanels;                             // index: EXPLORATION_PANEL_KIND
  std::vector<engine::Ref<engine::Text>> PriceTexts, FindsTexts;  // index: distance - 1
  std::vector<engine::Ref<engine::Button>> ExplorationButtons;
  FIELDS(HeroImage, HeroName, TimeText, QuestionText, DownPanels, PriceTexts, FindsTexts, ExplorationButtons)

 private:
  void SetDownPanel(EXPLORATION_PANEL_KIND kind) const;
  engine::Sequence CheckSeconds(int slot);
  void send(int distance);

  int heroID = 0;
  int selectedDistance = 0;
  engine::SequenceHandle countdown;
};
