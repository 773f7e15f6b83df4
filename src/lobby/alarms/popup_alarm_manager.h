// Tells the player once that something has become ready. Whoever learns of such a thing pushes it, and then asks for it
// to be shown. One notice waits at a time: the last one pushed.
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
    int data1 = 0;  // the stage, mission, goal, person or lesson
    int data2 = 0;  // the stage's progress
  };
  std::optional<ShowData> NowShowData;

  void PushStage(int StageProgress, int stage_id) { NowShowData = {STAGE, stage_id, StageProgress}; }
  void PushWorldMission(int npc);
  // These look for what hasn't been told yet, and count all of it as told.
  void PushMission(int world, int world_win, int league, int league_win, int defence, int defence_round, int summon,
                   int summon_win);
  void PushResearch();
  void PushClickSchool();
  void PushWeeklyReward();
  void PushMonthlyReward();

  // At once, whatever the delay; unless the screen isn't free, and then the notice goes on waiting.
  void Show(float delaytime, bool IsCheckPopupCount);
  void ReShow(float delaytime, bool IsCheckPopupCount);  // after another notice, where that doesn't disturb

  void UpdateMissionTime(double std_time);  // another day brings other missions
  bool IsComplete(KIND kind, int id) const;
  void SetComplete(KIND kind, int id);
  void Save() const;

  void onCreated() override;

 private:
  // What has been told, kept in a file for each account.
  struct AlarmData {
    std::vector<int> researchList;
    double RecodeMissionTime = 0;  // the end of the day whose missions these are
    std::vector<int> missionList, clickSchoolList;
    std::vector<int> weeklyRewardList, monthlyRewardList;  // 261220: the week's Sunday; 2612: the month
    FIELDS(researchList, RecodeMissionTime, missionList, clickSchoolList, weeklyRewardList, monthlyRewardList)
  };
  using List = std::vector<int> AlarmData::*;

  static List listOf(KIND kind);  // none for the kinds that may be told again
  void pushOnce(KIND kind, int id, int data1);

  AlarmData alarmData;
  std::string fileName;
};

// After the player has gained something, which may complete a lesson or a research goal.
void noteLessonsAndResearch();
void showNotice(float delay = 2);
void announceLessons();
