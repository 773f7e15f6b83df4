// The lobby's board, with three tabs: the notices, the librarian's lessons and the events.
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
  void GoClickSchool(int id);  // opens a lesson; before the player's first one, opens the guide to lessons
  void SetDefaultBoard();
  void RefreshEventBoard();  // after a change of the list of events
  void OnUpdateTitleEvent(const std::string& title);
  // Hide and show the tabs, for pages that have a back button of their own.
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
};
