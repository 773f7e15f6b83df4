#include "events/event_pages.h"

#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "engine/base/format.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "events/event_record.h"
#include "events/event_requests.h"
#include "lobby/top_panel.h"
#include "rules/gifts.h"

using namespace engine;
using Words = EventWordCompletionInfo;

REGISTER(EventPage)
REGISTER(CommonEventManager)
REGISTER(ReviewEventManager)
REGISTER(PushEventManager)
REGISTER(WordEventManager)

namespace {

constexpr float messageDelay = 0.5f;  // seconds in which the question closes

// Returns today's local time for an hour in UTC.
std::string localTime(int hourInUtc) {
  return format("{0:HH:mm}", (Date::utcNow().startOfDay() + std::chrono::hours(hourInUtc)).toLocal());
}

}  // namespace

void CommonEventManager::InitUI() {
  if (scroolRect) scroolRect->setVertical(1);
  if (OnInitAction) OnInitAction(ActironTargetList);
}

void CommonEventManager::OnClickButton() {
  if (OnClickAction) OnClickAction(ActironTargetList);
}

void ReviewEventManager::InitUI() {
  const bool isDone = EventRecord::Instance()->isAlreadyRewardReview;
  reviewButton->setInteractable(!isDone);
  reviewButton->object().get<Text>()->setText(Lang::MSG(isDone ? "OPEN_EVENT_REVIEW_DONE" : "OPEN_EVENT_PUSH_REVIEW"));
  eventPeriodText->setText(EventRecord::Instance()->GetEventPeriod());
}

void ReviewEventManager::OnClickReviewButton() { EventRecord::Instance()->PopupReviewQuestion(); }

void PushEventManager::InitUI() {
  ReviewEventManager::InitUI();
  const auto [night, morning, noon, evening] = gift::letterHours;
  eventTimeText->setText(format(Lang::MSG("OPEN_EVENT_PUSH_TIME"), localTime(night), localTime(morning),
                                localTime(noon), localTime(evening)));
}

void WordEventManager::InitUI() {
  const EventRecord& record = *EventRecord::Instance();
  eventPeriodText->setText(record.GetEventPeriod());
  scroolRect->setVertical(1);
  for (std::size_t i = 0; i < missionCounts.size(); ++i)
    missionCounts[i]->setText(format("{0}/{1}", record.GetMissionCount(int(i)), Words::MISSION_COUNTS.at(i)));
  UpdatePointUI();
}

void WordEventManager::UpdatePointUI() {
  const EventRecord& record = *EventRecord::Instance();
  totalUsablePoint->setText(format(Lang::MSG("OPEN_EVENT_WORDS_USABLE_POINT"), record.GetTotalPoint()));
  todayPoint->setText(format(Lang::MSG("OPEN_EVENT_WORDS_TODAY_POINT"), record.GetTodayPoint()));
  for (int exchange = 0; const Ref<Button>& button : pointRewardButtons)
    button->setInteractable(record.GetTotalPoint() >= EventWordExchange::priceOf(exchange++));
  for (int word = 0; const Ref<Button>& button : wordCompletionButtons) {
    button->object().find("Taken")->setActive(record.GetAlreadyRewardWord(word));
    button->setInteractable(record.IsEnableWordReward(word++));
  }
  for (int at = 0; const Ref<Image>& letter : letters)
    letter->setMaterial(at++ < record.GetExchangeCount() ? Ref<Material>() : grayScale);
}

void WordEventManager::OnClickPointReward(int no) {
  if (!TopPanel::Instance->CheckStandardTime(true)) return;
  const std::string gift = Lang::MSG("OPEN_EVENT_WORD_POINT_REWARD_" + std::to_string(no));
  const std::string question = Lang::MSG("OPEN_EVENT_WORD_EXCHANGE_QUESTION");
  PopupMessage::QUESTION({}, " ", format(question, EventWordExchange::priceOf(no), gift), "", true,
                         whileAlive([this, no] { ExchangePoint(no); }));
}

void WordEventManager::ExchangePoint(int no) {
  EventWordExchange::Request(no, whileAlive([this](const EventWordExchange& reply) {
                               if (reply.IsSucceed()) giftWasSent();
                             }));
}

void WordEventManager::OnClickWordCompletion(int no) {
  if (!TopPanel::Instance->CheckStandardTime(true)) return;
  PopupMessage::QUESTION({}, " ", Lang::MSG("OPEN_EVENT_WORD_COMPLETION_QUESTION"), "", true,
                         whileAlive([this, no] { WordComletion(no); }));
}

void WordEventManager::WordComletion(int no) {
  EventWordCompletion::Request(no, whileAlive([this](const EventWordCompletion& reply) {
                                 if (reply.IsSucceed()) giftWasSent();
                               }));
}

void WordEventManager::giftWasSent() {
  after(messageDelay, [] { EventRecord::PopupRewardMessage(); });
  UpdatePointUI();
}
