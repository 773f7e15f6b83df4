// Tells the player once that something has become ready. So far nothing reports to it.
#pragma once

#include "core/singleton.h"

class PopupAlarmManager : public Singleton<PopupAlarmManager> {
  COMPONENT(PopupAlarmManager, Singleton<PopupAlarmManager>)

  void UpdateMissionTime(double /*standardTime*/) {}  // another day brings other missions
  void PushClickSchool() {}                           // a lesson that has just been completed waits, too

  // The notice that waits, if there is one.
  void Show(float /*delaytime*/, bool /*IsCheckPopupCount*/) {}
  void ReShow(float /*delaytime*/, bool /*IsCheckPopupCount*/) {}
};
