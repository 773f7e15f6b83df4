// The lobby's board, with three pages behind three tabs: the notices, the librarian's lessons and the events.
#pragma once

#include <string>

#include "core/base/game_object.h"

class ClickSchoolBoard;
class EventBoard;
class TabBar;

class MainBoard : public engine::Component {
  COMPONENT(MainBoard, engine::Component)

  void OnClickNoticeButton();
  void OnClickClickSchoolButton();
  void OnClickEventButton();
  void GoClickSchool(int id);  // opens a lesson; before the first one is done, its guide instead
  void SetDefaultBoard();
  void RefreshEventBoard();  // when the list of events has changed
  void OnUpdateTitleEvent(const std::string& title);
  // For a page that has a way back of its own: the tabs go, and return.
  void OnShowBackButtonEvent() { showTabs(false); }
  void OnHideBackButtonEvent() { showTabs(true); }
  OPERATIONS(OnClickNoticeButton, OnClickClickSchoolButton, OnClickEventButton, OnShowBackButtonEvent,
             OnHideBackButtonEvent)

  engine::Ref<engine::Text> BoardTitle;
  engine::Ref<TabBar> BoardTabs;
  GameObject NoticeButton, ClickSchoolButton, EventButton;
  GameObject Notice, ClickSchool, Event;
  engine::Ref<EventBoard> eventBoard;
  engine::Ref<ClickSchoolBoard> clickSchoolBoard;
  FIELDS(BoardTitle, BoardTabs, NoticeButton, ClickSchoolButton, EventButton, Notice, ClickSchool, Event, eventBoard,
         clickSchoolBoard)

  void onCreated() override;
  void onEnabled() override;

 private:
  void turnTo(const GameObject& tab, const char* title);
  void showTabs(bool shown);
  void askForNews();
  void markEvents();
};
