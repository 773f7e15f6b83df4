// The running events, and the question whether the player likes the game. So far it keeps what the server says and
// what battles add to it; no screen shows that, and the question is never due.
#pragma once

#include <optional>

#include "core/base/singleton.h"
#include "engine/base/date.h"
#include "shop/events/event_info.h"

class EventRecord : public Singleton<EventRecord> {
  COMPONENT(EventRecord, Singleton<EventRecord>)
  using EVENT_APRIL_FOOL_KIND = EventFoolsDay::KIND;

  std::vector<EventList> event_list;
  std::optional<EventWordCompletionInfo> event_word_completion_info;
  std::optional<EventFoolsDay> event_fools_day;
  engine::Date EndEventFoolsDayTimeBox;
  bool isAlreadyRewardReview = false;

  void Init(const std::vector<EventList>& events, const std::string& app_review,
            const std::optional<EventWordCompletionInfo>& words, const std::optional<EventFoolsDay>& foolsDay);

  bool CheckEventTimeStartEnd(int id) const;  // it has begun and not ended
  bool CheckEventTime() const;                // any has not ended
  bool IsFirstEventBoardOn();                 // once a login, while an event runs
  std::string GetEventPeriod() const;         // of the words

  void UpdateWordEventMissionCount(int world, int league, int defence, int summon);
  void SetDailyWordEvent();

  // The mode whose battles count.
  EVENT_APRIL_FOOL_KIND GetAprilFoolEventLuluKind() const {
    return event_fools_day ? event_fools_day->l : EventFoolsDay::NONE;
  }
  void SetAprilFoolEventBox(const std::optional<EventFoolsDay>& foolsDay);
  void AddCountAprilFool(EVENT_APRIL_FOOL_KIND kind);
  void SetCountAprilFool(EVENT_APRIL_FOOL_KIND kind, int count);
  void SetEventFoolLuluClear();

  void EnableReviewQuestion() {}
  void UpdateReviewQuestionEnable() {}
  void PopupReviewQuestion();

 private:
  bool isEventBoardFirst = false;
};
