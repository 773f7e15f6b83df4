// The pages of the event popup that change with what the player has done.
#pragma once

#include <functional>
#include <vector>

#include "core/base/game_object.h"

class EventPage : public engine::Component {
  COMPONENT(EventPage, engine::Component)

  virtual void InitUI() {}
  void onEnabled() override { InitUI(); }
};

// Page with a single button, for events that need no class of their own.
class CommonEventManager : public EventPage {
  COMPONENT(CommonEventManager, EventPage)
  using Targets = std::vector<GameObject>;

  std::function<void(const Targets&)> OnInitAction, OnClickAction;
  void InitUI() override;
  void OnClickButton();
  OPERATIONS(OnClickButton)

  engine::Ref<engine::ScrollView> scroolRect;  // may be nullptr
  Targets ActironTargetList;
  FIELDS(scroolRect, ActironTargetList)
};

class ReviewEventManager : public EventPage {
  COMPONENT(ReviewEventManager, EventPage)

  void InitUI() override;
  void OnClickReviewButton();
  OPERATIONS(OnClickReviewButton)

  engine::Ref<engine::Button> reviewButton;
  engine::Ref<engine::Text> eventPeriodText;
  FIELDS(reviewButton, eventPeriodText)
};

// Page of the event that sends new players gifts by mail four times a day (EventList::PUSH). Also shows these times.
class PushEventManager : public ReviewEventManager {
  COMPONENT(PushEventManager, ReviewEventManager)

  void InitUI() override;

  engine::Ref<engine::Text> eventTimeText;
  FIELDS(eventTimeText)
};

// The page of the word event: battles earn points, points buy a gift and a letter, and each of three completed words
// brings one more gift.
class WordEventManager : public EventPage {
  COMPONENT(WordEventManager, EventPage)

  void InitUI() override;
  void OnClickPointReward(int no);
  void OnClickWordCompletion(int no);
  OPERATIONS(OnClickPointReward, OnClickWordCompletion)

  std::vector<engine::Ref<engine::Text>> missionCounts;
  engine::Ref<engine::Text> todayPoint, totalUsablePoint, eventPeriodText;
  std::vector<engine::Ref<engine::Button>> pointRewardButtons, wordCompletionButtons;
  std::vector<engine::Ref<engine::Image>> letters;
  engine::Ref<engine::Material> grayScale;
  engine::Ref<engine::ScrollView> scroolRect;
  FIELDS(missionCounts, todayPoint, totalUsablePoint, eventPeriodText, pointRewardButtons, wordCompletionButtons,
         letters, grayScale, scroolRect)

 private:
  void UpdatePointUI();
  void ExchangePoint(int no);
  void WordComletion(int no);
  void giftWasSent();
};
