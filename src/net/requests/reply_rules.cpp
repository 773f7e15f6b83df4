#include "net/requests/reply_rules.h"

#include "lobby/alarms/popup_alarm_manager.h"
#include "tutorial/tutorial_manager.h"

void noteLessonsAndResearch() {
  PopupAlarmManager::Instance()->PushClickSchool();
  PopupAlarmManager::Instance()->PushResearch();
}

void showNotice(float delay) { PopupAlarmManager::Instance()->Show(delay, true); }

void announceLessons() {
  PopupAlarmManager::Instance()->PushClickSchool();
  showNotice();
}

void resumePausedTutorial() {
  if (TutorialManager::Instance()->isPause) TutorialManager::Instance()->goTutorialNext();
}
