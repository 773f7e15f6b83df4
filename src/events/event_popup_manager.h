// The popup with a page for each running event. Page and banner i belong to the event i + 1.
#pragma once

#include <vector>

#include "data/player/event_info.h"
#include "events/event_pages.h"
#include "lobby/paged_popup.h"

class EventPopupManager : public PagedPopup {
  COMPONENT(EventPopupManager, PagedPopup)
  using EVENT_KIND = EventList::EVENT_KIND;

  static engine::Ref<EventPopupManager> find();  // none outside the lobby

  void SetEvent(int kind);  // opens it on that page
  // On the page of the words. When these are over it stays shut, and the action runs at once.
  void ShowWithCloseAction(Action action);
  void SetEventPage(int no);
  void RefreshUI();
  // Of the April fool's page (april_fool.cpp). Its targets are the count of battles, the button for the gift, and the
  // text that names the day's mode.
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
