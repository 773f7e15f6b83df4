// Tells the player once that something has become ready. So far nothing reports to it.
#pragma once

#include "core/singleton.h"

class PopupAlarmManager : public Singleton<PopupAlarmManager> {
  COMPONENT(PopupAlarmManager, Singleton<PopupAlarmManager>)

  void UpdateMissionTime(double /*standardTime*/) {}  // another day brings other missions
  void PushClickSchool() {}                           // a lesson that has just been completed waits, too
  void PushResearch() {}
  void PushStage(int /*StageProgress*/, int /*stage_id*/) {}
  void PushWorldMission(int /*npc*/) {}
  void PushMission(int /*world*/, int /*world_win*/, int /*league*/, int /*league_win*/, int /*defence*/,
                   int /*defence_round*/, int /*summon*/, int /*summon_win*/) {}

  // The notice that waits, if there is one.
  void Show(float /*delaytime*/, bool /*IsCheckPopupCount*/) {}
  void ReShow(float /*delaytime*/, bool /*IsCheckPopupCount*/) {}
};
