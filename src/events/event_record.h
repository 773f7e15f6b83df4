// The running events with the player's progress in them, and the request to review the game. If an event has no record,
// its functions change nothing and return 0.
#pragma once

#include <optional>

#include "core/base/singleton.h"
#include "data/player/event_info.h"
#include "engine/base/date.h"

class EventRecord : public Singleton<EventRecord> {
  COMPONENT(EventRecord, Singleton<EventRecord>)
  using EVENT_APRIL_FOOL_KIND = EventFoolsDay::KIND;

  std::vector<EventList> event_list;
  std::optional<EventWordCompletionInfo> event_word_completion_info;
  std::optional<EventFoolsDay> event_fools_day;
  engine::Date EndEventFoolsDayTimeBox = engine::Date::localNow();
  bool isAlreadyRewardReview = false;

  void Init(const std::vector<EventList>& events, const std::string& app_review,
            const std::optional<EventWordCompletionInfo>& words, const std::optional<EventFoolsDay>& foolsDay);

  bool CheckEventTime(int id) const;          // whether it has not ended
  bool CheckEventTime() const;                // whether any has not ended
  bool CheckEventTimeStartEnd(int id) const;  // whether it has begun and not ended
  bool IsFirstEventBoardOn();                 // true once per login, if an event is running
  void SetEventBoard();                       // updates everything in the lobby that shows events

  // ---- Word event. Missions and words are counted from 0.
  std::string GetEventPeriod() const;
  void UpdateWordEventMissionCount(int world, int league, int defence, int summon);
  int GetMissionCount(int mission) const;  // at most the mission's goal
  int GetTodayPoint() const;
  int GetTotalPoint() const { return event_word_completion_info ? event_word_completion_info->t_p : 0; }
  int GetExchangeCount() const { return event_word_completion_info ? event_word_completion_info->e_c : 0; }
  void UseWordEventPoint(int usePoint);  // also adds a letter
  static int GetNeedExchangeCount(int word);
  bool IsEnableWordReward(int word) const;
  bool GetAlreadyRewardWord(int word) const;
  void UpdateRewardWord(int word);
  void SetDailyWordEvent();

  // ---- April fool's event: a box, and a gift for battles in one mode
  void SetAprilFoolEventBox(const std::optional<EventFoolsDay>& foolsDay);
  void SetAprilFoolEventDayBoxClear(std::int64_t secondsToNext);
  engine::Date GetEventFoolDayTimeBox() const { return EndEventFoolsDayTimeBox; }
  EVENT_APRIL_FOOL_KIND GetAprilFoolEventLuluKind() const {
    return event_fools_day ? event_fools_day->l : EventFoolsDay::NONE;
  }
  int GetAprilFoolEventLuluCount() const { return event_fools_day ? event_fools_day->l_p : 0; }
  bool GetEventFoolLulu() const { return event_fools_day && event_fools_day->l_b; }  // whether the gift is taken
  void AddCountAprilFool(EVENT_APRIL_FOOL_KIND kind);
  void SetCountAprilFool(EVENT_APRIL_FOOL_KIND kind, int count);
  void SetEventFoolLuluClear();

  // ---- Review. Battles make the question due; the lobby asks it, at most once a day.
  void UpdateReviewQuestionEnable();
  void EnableReviewQuestion();
  void PopupReviewQuestion();
  void reviewIsWritten();            // requests the gift, which comes by mail
  static void PopupRewardMessage();  // "look into the mailbox"

 private:
  const EventList* find(int id) const;
  void writeReview();
  engine::Sequence tellOfGift();

  bool isReviewQuestionEnable = false;
  bool isEventBoardFirst = false;
};
