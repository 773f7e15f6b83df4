#include "events/event_board.h"

#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "events/event_popup_manager.h"
#include "events/event_record.h"

using namespace engine;

REGISTER(EventBoardBanner)
REGISTER(EventBoard)

namespace {

constexpr float turnTime = 5;  // seconds

bool isPopupAway() {
  const Ref<EventPopupManager> popup = EventPopupManager::find();
  return !popup || !popup->object().active();
}

}  // namespace

bool EventBoardBanner::IsOnEvent() const { return EventRecord::Instance()->CheckEventTime(kind); }

void EventBoardBanner::OnBanner() {
  if (!IsOnEvent()) return;
  cancel(&EventBoardBanner::Off);
  object().setActive(true);
  object().toLastSibling();
  animator->play("On");
}

void EventBoardBanner::OffBanner() {
  if (!object().active()) return;
  animator->play("Off");
  after(animator->clip("EventBoardBanner")->length, &EventBoardBanner::Off);
}

void EventBoardBanner::Off() { object().setActive(false); }

void EventBoard::StartBanner() {
  rotating.stop();
  if (activeAndEnabled()) rotating = start(rotate());
}

Sequence EventBoard::rotate() {
  std::vector<Ref<EventBoardBanner>> running;
  for (const Ref<EventBoardBanner>& banner : eventBoardBanners) {
    banner->Off();
    if (banner->IsOnEvent()) running.push_back(banner);
  }
  if (running.empty()) co_return;
  Ref<EventBoardBanner> shown = running.front();
  shown->OnBanner();
  // A single banner isn't rotated.
  for (std::size_t turn = 1; running.size() > 1; ++turn) {
    co_await seconds(turnTime);
    co_await until(isPopupAway);
    const Ref<EventBoardBanner> next = running[turn % running.size()];
    if (next == shown || !next->IsOnEvent()) continue;  // skips events that have ended meanwhile
    next->OnBanner();
    std::exchange(shown, next)->OffBanner();
  }
}

void EventBoard::OnClickBanner(int no) { EventPopupManager::find()->SetEvent(no); }
