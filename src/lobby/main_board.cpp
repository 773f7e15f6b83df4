#include "lobby/main_board.h"

#include "core/tables/lang.h"
#include "core/ui/tab_bar.h"
#include "data/player/user_record.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"
#include "engine/ui/theme.h"
#include "events/event_board.h"
#include "events/event_record.h"
#include "lobby/board/notice_board.h"
#include "lobby/lobby_requests.h"
#include "tutorial/click_school_script.h"
#include "tutorial/guides.h"
#include "tutorial/lessons/click_school_board.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(MainBoard)

namespace {

bool beginsWithEvents() {
  EventRecord& events = *EventRecord::Instance();
  if (!events.CheckEventTime()) return false;
  return events.IsFirstEventBoardOn() || !TutorialManager::Instance()->IsFirstLoginTutorialEnd();
}

}  // namespace

void MainBoard::onCreated() {
  BoardTitle->setText(Lang::MSG("COLLECTING_DATA"));
  listen(NoticeBoard::OnUpdateTitleEvent, &MainBoard::OnUpdateTitleEvent);
}

void MainBoard::onEnabled() {
  showTabs(true);
  SetDefaultBoard();
  if (!HttpAgent::SESSION.empty()) NoticeList::Request({});  // the reply also has the number of unclaimed mails
}

void MainBoard::SetDefaultBoard() { beginsWithEvents() ? OnClickEventButton() : OnClickClickSchoolButton(); }

void MainBoard::RefreshEventBoard() {
  if (EventRecord::Instance()->CheckEventTime()) return;
  EventButton->setActive(false);
  if (Event->activeInTree()) SetDefaultBoard();
}

void MainBoard::OnClickNoticeButton() {
  turnTo(NoticeButton, "SettingAdvertisementTitle2");
  clickSchoolBoard->Close();
}

void MainBoard::OnClickClickSchoolButton() {
  turnTo(ClickSchoolButton, "LULU_CLICK_SCHOOL");
  clickSchoolBoard->SetMainMenu();
}

void MainBoard::OnClickEventButton() {
  turnTo(EventButton, "Event");
  eventBoard->StartBanner();
}

void MainBoard::GoClickSchool(int id) {
  OnClickClickSchoolButton();
  if (UserRecord::Instance()->IsClickSchoolStart() || TutorialManager::Instance()->isPlayTutorial())
    clickSchoolBoard->ShowPopupAlarm(ClickSchoolScript::GET(id));
  else
    guide(Tutorial::FIRST_CLICK_SCHOOL);
}

// Sets the title last, because the page may set another one when it is selected.
void MainBoard::turnTo(const GameObject& tab, const char* title) {
  BoardTabs->select(tab->siblingIndex());
  for (const GameObject& each : {NoticeButton, ClickSchoolButton, EventButton})
    each->get<Text>()->setColor(each == tab ? themeColor("reward") : Color{1, 1, 1, 1});
  BoardTitle->setText(Lang::MSG(title));
}

void MainBoard::OnUpdateTitleEvent(const std::string& title) { BoardTitle->setText(title); }

void MainBoard::showTabs(bool shown) {
  NoticeButton->setActive(shown);
  ClickSchoolButton->setActive(shown);
  EventButton->setActive(shown && EventRecord::Instance()->CheckEventTime());
}
