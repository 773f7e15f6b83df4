// Notifies the player once that something is ready. Code that detects it calls a `Push` function, and then `Show`. Only
// one notice waits at a time: the last one pushed.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "lobby/alarms/popup_alarm_manager.h"

class PopupAlarmManager : public Singleton<PopupAlarmManager> {
  COMPONENT(PopupAlarmManager, Singleton<PopupAlarmManager>)

  enum KIND { STAGE, MISSION, RESEARCH, WORLD_MISSION, CLICK_SCHOOL, WEEKLY_REWARD, MONTHLY_REWARD };
  struct ShowData {
    KIND kind;
    int data1 = 0;  // id of the stage, mission, research goal, person or lesson
    int data2 = 0;  // the stage's progress in percent
  };
  std::optional<ShowData> NowShowData;

  void PushStage(int StageProgress, int stage_id) { NowShowData = {STAGE, stage_id, StageProgress}; }
  void PushWorldMission(int npc);
  // Look for things that the player hasn't been notified of, and mark all of them as notified.
  void PushMission(int world, int world_win, int league, int league_win, int defence, int defence_round, int summon,
                   int summon_win);
  void PushResearch();
  void PushClickSchool();
  void PushWeeklyReward();
  void PushMonthlyReward();

  // Shows the waiting notice at once; `delaytime` is ignored. If the screen isn't free, the notice keeps waiting.
  void Show(float delaytime, bool IsCheckPopupCount);
  // Shows the next notice after another has gone, but not in the shop or a defence.
  void ReShow(float delaytime, bool IsCheckPopupCount);

  void UpdateMissionTime(double std_time);  // on a new day, forgets which missions caused a notice
  bool IsComplete(KIND kind, int id) const;
  void SetComplete(KIND kind, int id);
  void Save() const;

  void onCreated() override;

 private:
  // What the player was notified of. Saved in a file for each account.
  struct AlarmData {
    std::vector<int> researchList;
    double RecodeMissionTime = 0;  // end of the day that missionList belongs to
    std::vector<int> missionList, clickSchoolList;
    std::vector<int> weeklyRewardList, monthlyRewardList;  // 261220: Sunday of the week; 2612: month
    FIELDS(researchList, RecodeMissionTime, missionList, clickSchoolList, weeklyRewardList, monthlyRewardList)
  };
  using List = std::vector<int> AlarmData::*;

  static List listOf(KIND kind);  // nullptr for kinds that may be repeated
  void pushOnce(KIND kind, int id, int data1);

  AlarmData alarmData;
  std::string fileName;
};

// Called after the player has gained something, which may complete a lesson or a research goal.
void noteLessonsAndResearch();
void showNotice(float delay = 2);
void announceLessons();
