// The player's statistics: battles and results by mode, today's counts and limits, the missions, and the counts for
// research goals and lessons. The server has the same numbers, and its replies replace these.
#pragma once

#include <array>
#include <functional>
#include <set>

#include "core/base/singleton.h"
#include "data/player/record_info.h"
#include "data/tables/lesson_group.h"
#include "data/tables/mission_script.h"
#include "data/tables/unit.h"
#include "data/tables/world_mission.h"
#include "engine/data/pictures.h"
#include "rules/battles.h"
#include "rules/grades.h"
#include "rules/missions.h"

struct Feats;
struct FellowshipInfo;

class UserRecord : public Singleton<UserRecord>, public RecordInfo, public ExpInfo, public SchoolInfo {
  COMPONENT(UserRecord, Singleton<UserRecord>)

  // Called at login. FellowshipInfo is ignored, because RecordInfo contains the same numbers.
  void Init(const RecordInfo& record_info, const ExpInfo& exp_info, const std::vector<int>& research_list,
            const FellowshipInfo& fellowship_info, const std::vector<int>& school_list, const SchoolInfo& school_info);

  // The league. Win points determine the grade, 0 (E) to 5 (S).
  int LeagueRank = 0, LeagueWP = 0, LeagueTry = 0, LeagueBox = 0;
  static std::string LEAGUE_GRADE(int winning_point);
  static int LEAGUE_GRADE_TO_INT(int winning_point) { return leagueGrade(winning_point); }
  static engine::Ref<engine::Sprite> LEAGUE_GRADE_XS(int winning_point);
  static engine::Ref<engine::Sprite> LEAGUE_GRADE_XL(int winning_point);
  static int GetLeagueRankToInt(std::string_view rank);  // -1 if there is no such grade
  bool IsClearLeagueRank(std::string_view rank) const { return TotalLeagueRank >= GetLeagueRankToInt(rank); }
  void UpdateResearchClearLeague();  // raises the best grade to the present one
  void UpdateLeague(int league_rank, int league_wp, int league_try, int league_box);
  void UpdateLeagueBox(int league_box) { LeagueBox = league_box; }

  // ---- War island
  bool IsClearSummonRank(int id, std::string_view rank) const;
  bool IsClearSummonRank(int id, int rank) const;  // `rank`: 0 ("?") to 6 (S)
  void UpdateSummondRankFellowship(int id, int rank) { SummondRankList[id] = rank; }
  bool IsClearConquestRank(std::string_view rank) const;
  void UpdateDefenceRound(int last_round) { TotalDefenceRound = last_round; }
  void UpdateSummon(int summon_id, int summon_try, int summon_rank, const std::string& summon_hp);
  int GetSummonCoreHP() const;  // the boss's remaining hit points; 0 if it has fallen or none was summoned

  // Totals by mode, as sent at the end of a battle.
  void SetTotalWorld(int t_w, int t_w_w, int t_w_k, int t_w_d);
  void SetTotalWorldChallenge(int t_w_c, int t_w_c_w, int t_w_c_k, int t_w_c_d);
  void SetTotalLeague(int t_l, int t_l_w, int t_l_k, int t_l_d);
  void SetTotalDefence(int t_d, int t_d_r, int t_d_k, int t_d_d);
  void SetTotalSummon(int t_s, int t_s_w, int t_s_k, int t_s_d);
  void SetTotalConquest(int t_q, int t_q_w, int t_q_k, int t_q_d);
  void SetTotalCompetition(int t_p, int t_p_w, int t_p_k, int t_p_d);

  // Today's counts.
  int AttendanceCount = 0;        // number of the day in the attendance calendar
  bool AttendanceReward = false;  // whether the player has seen today's gift, which comes by mail
  void SetDailyWorld(int d_w, int d_w_w);
  void SetDailyLeague(int d_l, int d_l_w);
  void SetDailyDefence(int value) { DailyDefence = value; }
  void SetDailySummon(int d_s, int d_s_w);
  void SetDailyFellowshipInfo(int s_w, int d);
  void UpdateAttendance(int count, bool reward);

  // Daily limits of the war island: `islandPlaysADay`, and what the server adds.
  int DailyDefenceWinMAX = islandPlaysADay, DailySummonTotalMAX = islandPlaysADay;
  void SetDailySummonMax(int max) { DailySummonTotalMAX = max + islandPlaysADay; }
  void SetDailyDefenceMax(int max) { DailyDefenceWinMAX = max + islandPlaysADay; }
  int GetCanCountDailySummon() const { return DailySummonTotalMAX - DailySummon; }
  int GetCanCountDailyDefence() const { return DailyDefenceWinMAX - DailyDefencePlay; }
  bool IsMaxDailySummon() const { return GetCanCountDailySummon() <= 0; }
  bool IsMaxDailyDefence() const { return GetCanCountDailyDefence() <= 0; }

  void UpdateFellowshipSummonExp(int exp) { FellowshipSummonExp = exp; }
  void UpdateFellowshipDefencePlay(int ddp) { DailyDefencePlay = ddp; }
  void UpdateFellowshipDefenceExp(int ddp, int exp);
  void UpdateFellowshipConquesCompetitiontExp(int exp) { FellowshipConquestCompetitionExp = exp; }
  void IncFellowshipSummonLv() { ++FellowshipSummonLv; }
  void IncFellowshipDefenceLv() { ++FellowshipDefenceLv; }
  void IncFellowshipConquesCompetitiontLv() { ++FellowshipConquestCompetitionLv; }

  // Today's victories and missions that earned experience: UpdateExp adds to the counts, SetExpAll replaces them.
  void UpdateExp(int world, int challenge, int league, int summon, int defence, int mission);
  void SetExpAll(const ExpInfo& exp_info) { static_cast<ExpInfo&>(*this) = exp_info; }

  // Counts that never decrease.
  void UpdateOverClockFail() { ++OverclockFail; }
  void UpdateTotalAttendance(int days) { TotalAttendance = days; }
  void UpdateOpenCount(int ball, int ballSuper, int leagueBox, int supplyBreak);
  void UpdateCombineCount(int hero, int item, int mod);
  void UpdateSplitCount(int normalItem, int rareItem, int normalMod, int rareMod, int legendaryMod, int normalSpray,
                        int rareSpray);
  void UpdateResearchCount(int item, int mod);
  void UpdateExplorationCount(Unit::RACE race);
  void UpdateGetHeroID(int id);
  bool IsGetHero(int id) const;

  // The four missions of the day, by slot. `TimeUpdate` gets them.
  static constexpr int MISSION_MAX = mission::missionsPerDay;
  std::array<int, MISSION_MAX> missionID{};
  std::array<bool, MISSION_MAX> missionComplete{};  // the reward was collected
  static inline std::function<void()> UpdateMissionAction;
  void UpdateMission(int l_id_1, int l_id_2, int l_id_3, int l_id_4, int c_1, int c_2, int c_3, int c_4);
  TableRow<MissionScript> GetMission(int index) const;
  int GetMissionValue(int index) const;  // the progress; -1 if the mission is unknown or its kind isn't counted
  bool IsMissionReward(int index) const;
  bool IsCompletedMission(int index) const { return missionComplete.at(std::size_t(index)); }
  void completeMission(int index) { missionComplete.at(std::size_t(index)) = true; }

  // This week's missions on the world map, by slot. An empty slot has the id 0.
  std::vector<WorldMission> WorldMissionList = std::vector<WorldMission>(6);
  void SetWorldMission(const std::vector<WorldMission>& missions);
  const WorldMission& GetWorldMission(int index) const { return WorldMissionList.at(std::size_t(index)); }
  void UpdateWorldMission(const WorldMission& mission);
  void UpdateWorldMission(int index, const WorldMission& mission) { WorldMissionList.at(std::size_t(index)) = mission; }
  void UpdateWorldMissionReward(int id);
  // Returns whose mission the new count completes. Call this before storing the count, so that each mission is reported
  // once.
  WorldMissionScript::Npc GetCompleteWorldMissionNPC(int index, int count) const;

  std::set<int> researchList;  // completed research
  void AddResearch(int research_id) { researchList.insert(research_id); }
  bool IsCompleteResearch(int research_id) const { return researchList.contains(research_id); }

  std::set<int> schoolCompleteIDs;  // lessons whose reward was collected
  void AddRewardSchoolID(int id) { schoolCompleteIDs.insert(id); }
  bool IsAlreadyRewardSchool(int id) const { return schoolCompleteIDs.contains(id); }
  bool IsClickSchoolStart() const { return IsAlreadyRewardSchool(firstLesson); }
  bool IsAllClickSchoolSortClear(LessonGroup sort) const;

  Feats feats() const;  // the data by which missions, lessons and research goals are judged
};
