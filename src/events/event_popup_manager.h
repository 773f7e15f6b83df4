// The popup with a page for each running event. Page and banner i belong to the event i + 1.
#pragma once

#include <vector>

#include "data/player/event_info.h"
#include "events/event_pages.h"
#include "lobby/paged_popup.h"

class EventPopupManager : public PagedPopup {
  COMPONENT(EventPopupManager, PagedPopup)
  using EVENT_KIND = EventList::EVENT_KIND;

  static engine::Ref<EventPopupManager> find();  // nullptr outside the lobby

  void SetEvent(int kind);  // opens the popup on this event's page
  // Opens the page of the word event, and runs the action when the popup closes. If that event is over, the popup stays
  // closed and the action runs at once.
  void ShowWithCloseAction(Action action);
  void SetEventPage(int no);
  void RefreshUI();
  // Actions of the April fool's page, in april_fool.cpp. The targets are the text with the number of battles, and the
  // button for the gift.
  static void OnInitActionAprilFool(const CommonEventManager::Targets& list);
  static void OnClickActionAprilFool(const CommonEventManager::Targets& list);
  OPERATIONS(SetEventPage)

  std::vector<engine::Ref<engine::CanvasGroup>> eventBannerButtons;
  std::vector<GameObject> eventPages;
  engine::Ref<engine::Image> randomBackground;
  std::vector<engine::Ref<engine::Sprite>> randomImages;
  FIELDS(eventBannerButtons, eventPages, randomBackground, randomImages)

  void onCreated() override;
  void onEnabled() override;

 private:
  void InitUI();
};
