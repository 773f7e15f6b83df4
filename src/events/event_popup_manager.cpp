#include "events/event_popup_manager.h"

#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "events/event_record.h"
#include "lobby/top_panel.h"

using namespace engine;

REGISTER(EventPopupManager)

Ref<EventPopupManager> EventPopupManager::find() {
  const GameObject popup = findPath("/UI/PopCanvas/EventPopup");
  return popup ? popup->get<EventPopupManager>() : Ref<EventPopupManager>();
}

void EventPopupManager::onCreated() {
  CommonEventManager& aprilFool = *eventPages.at(EventList::APRIL_FOOL - 1)->get<CommonEventManager>();
  aprilFool.OnInitAction = OnInitActionAprilFool;
  aprilFool.OnClickAction = OnClickActionAprilFool;
}

void EventPopupManager::onEnabled() {
  InitUI();
  randomBackground->setSprite(randomImages.at(std::size_t(randomInt(0, int(randomImages.size())))));
}

void EventPopupManager::InitUI() {
  for (int event = 1; const Ref<CanvasGroup>& banner : eventBannerButtons)
    banner->object().setActive(EventRecord::Instance()->CheckEventTime(event++));
}

void EventPopupManager::SetEvent(int kind) {
  if (!TopPanel::Instance->CheckStandardTime(true)) return;
  open();
  SetEventPage(kind);
}

void EventPopupManager::ShowWithCloseAction(Action action) {
  if (EventRecord::Instance()->CheckEventTime(EventList::WORD)) SetEvent(EventList::WORD);
  if (!object().active()) return action();
  closeAction = std::move(action);
}

void EventPopupManager::SetEventPage(int no) {
  if (!TopPanel::Instance->CheckStandardTime(true)) return;
  markChosen(eventBannerButtons, no - 1);
  for (int event = 1; const GameObject& page : eventPages) {
    page->setActive(event++ == no);
    if (page->active()) page->get<Animator>()->play("On");
  }
}

void EventPopupManager::RefreshUI() {
  InitUI();
  for (int event = 0; const GameObject& page : eventPages) {
    ++event;
    if (!page->activeInTree()) continue;
    if (!EventRecord::Instance()->CheckEventTime(event)) return Close();
    if (const Ref<EventPage> content = page->get<EventPage>()) content->InitUI();
  }
}
