#include "events/event_record.h"

#include <algorithm>
#include <limits>
#include <numeric>

#include "community/support/question_view.h"
#include "core/base/interruptions.h"
#include "core/base/mathfx.h"
#include "core/base/setting_manager.h"
#include "core/base/time_util.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "core/ui/ui_define.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/device/device.h"
#include "engine/scene/world.h"
#include "events/event_popup_manager.h"
#include "events/event_requests.h"
#include "lobby/main_board.h"
#include "lobby/ui_view_manager.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using Words = EventWordCompletionInfo;

REGISTER(EventRecord)

namespace {

// An empty text gives the earliest date: an event without an end doesn't run, one without a start has begun.
Date timeOf(const std::string& text) {
  return text.empty() ? Date() : TimeUtil::ConverterServerTimeToDateTimeUTC(text);
}

bool wasAskedToday() {
  const std::int64_t ticks = SettingManager::Instance()->settingData.reviewPopupDay;
  const Date::Parts asked = Date::fromTicks(ticks, Zone::Local).parts(), today = Date::localNow().parts();
  return ticks != 0 && asked.month == today.month && asked.day == today.day;
}

}  // namespace

void EventRecord::Init(const std::vector<EventList>& events, const std::string& app_review,
                       const std::optional<Words>& words, const std::optional<EventFoolsDay>& foolsDay) {
  event_list = events;
  event_word_completion_info = words;
  SetAprilFoolEventBox(foolsDay);
  isAlreadyRewardReview = app_review == "ENABLE";
  isReviewQuestionEnable = false;
  isEventBoardFirst = true;
}

// If two events have the same id, the later one wins.
const EventList* EventRecord::find(int id) const {
  const auto event = std::ranges::find(event_list.rbegin(), event_list.rend(), id, &EventList::id);
  return event == event_list.rend() ? nullptr : &*event;
}

bool EventRecord::CheckEventTime(int id) const { return find(id) && Date::utcNow() <= timeOf(find(id)->e_t); }

bool EventRecord::CheckEventTimeStartEnd(int id) const {
  return CheckEventTime(id) && timeOf(find(id)->s_t) <= Date::utcNow();
}

bool EventRecord::CheckEventTime() const {
  return std::ranges::any_of(event_list, [this](const EventList& event) { return CheckEventTime(event.id); });
}

bool EventRecord::IsFirstEventBoardOn() { return CheckEventTime() && std::exchange(isEventBoardFirst, false); }

void EventRecord::SetEventBoard() {
  if (const Ref<MainBoard> board = findFirst<MainBoard>()) board->RefreshEventBoard();
  if (const Ref<EventPopupManager> popup = EventPopupManager::find()) popup->RefreshUI();
}

// ---- Word event

std::string EventRecord::GetEventPeriod() const {
  return TimeUtil::ConverterUTCToTime(Lang::MSG("OPEN_EVENT_WORDS_DESC_PERIOD"));
}

void EventRecord::UpdateWordEventMissionCount(int world, int league, int defence, int summon) {
  if (event_word_completion_info) event_word_completion_info->count(world, league, defence, summon);
}

int EventRecord::GetMissionCount(int mission) const {
  const auto at = std::size_t(mission);
  if (!event_word_completion_info || at >= Words::MISSION_COUNTS.size()) return 0;
  const Words& words = *event_word_completion_info;
  return std::min(std::array{words.d_w, words.d_l, words.d_d, words.d_s}[at], Words::MISSION_COUNTS[at]);
}

int EventRecord::GetTodayPoint() const {
  int points = 0;
  for (int mission = 0; const int battles : Words::MISSION_COUNTS) points += GetMissionCount(mission++) == battles;
  return points;
}

void EventRecord::UseWordEventPoint(int usePoint) {
  if (!event_word_completion_info) return;
  event_word_completion_info->t_p -= usePoint;
  ++event_word_completion_info->e_c;
}

int EventRecord::GetNeedExchangeCount(int word) {
  const auto& letters = Words::WORD_LETTER_COUNTS;
  return std::accumulate(letters.begin(), letters.begin() + std::clamp(word + 1, 0, int(letters.size())), 0);
}

bool EventRecord::IsEnableWordReward(int word) const {
  return !GetAlreadyRewardWord(word) && GetExchangeCount() >= GetNeedExchangeCount(word);
}

bool EventRecord::GetAlreadyRewardWord(int word) const {
  return event_word_completion_info && std::ranges::count(event_word_completion_info->w_c_l, word) > 0;
}

void EventRecord::UpdateRewardWord(int word) {
  if (event_word_completion_info) event_word_completion_info->w_c_l.push_back(word);
}

void EventRecord::SetDailyWordEvent() {
  if (event_word_completion_info) event_word_completion_info->beginDay();
  SetEventBoard();
}

// ---- April fool's event

void EventRecord::SetAprilFoolEventBox(const std::optional<EventFoolsDay>& foolsDay) {
  event_fools_day = foolsDay;
  if (foolsDay) SetAprilFoolEventDayBoxClear(foolsDay->p_t);
}

void EventRecord::SetAprilFoolEventDayBoxClear(std::int64_t secondsToNext) {
  if (!event_fools_day) return;
  event_fools_day->p_t = int(std::clamp<std::int64_t>(secondsToNext, 0, std::numeric_limits<int>::max()));
  EndEventFoolsDayTimeBox = Date::localNow() + std::chrono::seconds(event_fools_day->p_t);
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

// ---- Review

void EventRecord::UpdateReviewQuestionEnable() {
  isReviewQuestionEnable = !isAlreadyRewardReview && TutorialManager::Instance()->IsFirstLoginTutorialEnd() &&
                           UserData::Instance()->IsCompletedStage(1);
}

void EventRecord::EnableReviewQuestion() {
  if (!isReviewQuestionEnable || wasAskedToday() || !mayInterrupt(Interruption::Window)) return;
  isReviewQuestionEnable = false;
  PopupReviewQuestion();
}

void EventRecord::PopupReviewQuestion() {
  if (isAlreadyRewardReview) return;
  SettingManager::Instance()->settingData.reviewPopupDay = Date::localNow().ticks();
  SettingManager::Instance()->SaveSetting();
  PopupMessage::QUESTION({}, " ", Lang::MSG("OPEN_EVENT_REVIEW_POPUP_DESC"), "", true,
                         whileAlive([this] { writeReview(); }));
}

void EventRecord::writeReview() {
  const std::string storePage = UIDefine::GOOGLE_PLAY_URL();
  if (!storePage.empty()) {
    reviewIsWritten();
    return void(device().openAddress(format("{0}&v={1}", storePage, Mathfx::random())));
  }
  // Without a store, the review is written in the form for letters to the support, which calls reviewIsWritten once it
  // is sent.
  if (const Ref<UIViewManager> lobby = UIViewManager::Instance()) lobby->PushView(View::question, QuestionView::review);
  if (const Ref<EventPopupManager> events = EventPopupManager::find(); events && events->object().active())
    events->Close();
}

void EventRecord::reviewIsWritten() {
  AppReview::Request(whileAlive([this](const AppReview& reply) {
    if (!reply.IsSucceed()) return;
    isAlreadyRewardReview = true;
    UpdateReviewQuestionEnable();
    SetEventBoard();
    start(tellOfGift());
  }));
}

// Waits until other boxes are closed, such as the one that confirms the letter to the support.
Sequence EventRecord::tellOfGift() {
  co_await until([] { return !findFirst<PopupMessage>(); });
  PopupRewardMessage();
}

void EventRecord::PopupRewardMessage() { PopupMessage::MSG({}, " ", Lang::MSG("CHECK_MESSAGE_REWARD")); }
