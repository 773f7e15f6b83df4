// The player's statistics.
#pragma once

#include <string>
#include <vector>

#include "core/singleton.h"

class UserRecord : public Singleton<UserRecord> {
  COMPONENT(UserRecord, Singleton<UserRecord>)

  std::vector<int> HeroCollection;  // every hero that the player ever had
  void UpdateGetHeroID(int id);

  int TotalDefenceRound = 0;  // the record
  int DailyDefencePlay = 0, DailyDefenceWinMAX = 5;
  int GetCanCountDailyDefence() const { return DailyDefenceWinMAX - DailyDefencePlay; }

  int LeagueRank = 0, LeagueWP = 0, LeagueTry = 0, LeagueBox = 0;
  void UpdateLeague(int league_rank, int league_wp, int league_try, int league_box);
  int OverclockFail = 0;
  void UpdateOverClockFail() { ++OverclockFail; }
  static int LEAGUE_GRADE_TO_INT(int winning_point);  // E 0 to S 5

  int SummonID = 0, SummonTry = 0, SummonRank = 0;
  std::string SummonHP;  // of the boss and its parts: "1500,300,300"
  int DailySummon = 0, DailySummonTotalMAX = 5;
  void UpdateSummon(int summon_id, int summon_try, int summon_rank, const std::string& summon_hp);
  int GetSummonCoreHP() const;
  int GetCanCountDailySummon() const { return DailySummonTotalMAX - DailySummon; }
};
