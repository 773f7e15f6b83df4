/*
 * Keeps the state of the running events in memory. Init replaces all of it, and the counting
 * methods then change the word event and the April fool's event in place, or do nothing if that
 * event is absent. The time checks compare the events' start and end with the current UTC time.
 */
#include "shop/events/event_record.h"

#include "core/base/time_util.h"
#include "core/tables/lang.h"
#include "lobby/not_yet.h"

using engine::Date;

REGISTER(EventRecord)

void EventRecord::Init(const std::vector<EventList>& events, const std::string& app_review,
                       const std::optional<EventWordCompletionInfo>& words,
                       const std::optional<EventFoolsDay>& foolsDay) {
  event_list = events;
  isEventBoardFirst = true;
  event_word_completion_info = words;
  SetAprilFoolEventBox(foolsDay);
  isAlreadyRewardReview = app_review == "ENABLE";
}

void EventRecord::UpdateWordEventMissionCount(int world, int league, int defence, int summon) {
  if (event_word_completion_info) event_word_completion_info->count(world, league, defence, summon);
}

void EventRecord::SetDailyWordEvent() {
  if (event_word_completion_info) event_word_completion_info->beginDay();
}

void EventRecord::SetAprilFoolEventBox(const std::optional<EventFoolsDay>& foolsDay) {
  event_fools_day = foolsDay;
  // The event brings the seconds that are left, not a date: a p_t of 3600 ends it an hour from
  // now, in local time. Without an event the previous end stays, so check event_fools_day first.
  if (foolsDay) EndEventFoolsDayTimeBox = Date::localNow() + std::chrono::seconds(foolsDay->p_t);
}

void EventRecord::AddCountAprilFool(EVENT_APRIL_FOOL_KIND kind) {
  if (event_fools_day) event_fools_day->setCount(kind, event_fools_day->l_p + 1);
}

void EventRecord::SetCountAprilFool(EVENT_APRIL_FOOL_KIND kind, int count) {
  if (event_fools_day) event_fools_day->setCount(kind, count);
}

void EventRecord::SetEventFoolLuluClear() {
  if (event_fools_day) event_fools_day->l_b = true;
}

bool EventRecord::CheckEventTimeStartEnd(int id) const {
  const auto event = std::ranges::find(event_list, id, &EventList::id);
  const engine::Date now = engine::Date::utcNow();
  // Both limits count as inside the event, and an unknown id gives false.
  return event != event_list.end() && TimeUtil::ConverterServerTimeToDateTimeUTC(event->s_t) <= now &&
         now <= TimeUtil::ConverterServerTimeToDateTimeUTC(event->e_t);
}

bool EventRecord::CheckEventTime() const {
  // Looks at the end only, so an event that hasn't begun counts too.
  return std::ranges::any_of(event_list, [](const EventList& event) {
    return Date::utcNow() <= TimeUtil::ConverterServerTimeToDateTimeUTC(event.e_t);
  });
}

// The order matters: the flag is used up only if the time check succeeds. The first such call
// returns true, and later ones return false until Init sets the flag again.
bool EventRecord::IsFirstEventBoardOn() { return CheckEventTime() && std::exchange(isEventBoardFirst, false); }

std::string EventRecord::GetEventPeriod() const {
  // The period is taken from the language text, not from event_list.
  return TimeUtil::ConverterUTCToTime(Lang::MSG("OPEN_EVENT_WORDS_DESC_PERIOD"));
}

void EventRecord::PopupReviewQuestion() { TellNotYetWritten(); }
