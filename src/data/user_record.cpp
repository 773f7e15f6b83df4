/*
 * Keeps the player's statistics as they are handed in and derives the league grade and the core's
 * hit points.
 */
#include "data/user_record.h"

#include <algorithm>
#include <charconv>

REGISTER(UserRecord)

void UserRecord::UpdateGetHeroID(int id) {
  // Keeps each hero once, in the order of arrival.
  if (std::ranges::count(HeroCollection, id) == 0) HeroCollection.push_back(id);
}

void UserRecord::UpdateLeague(int league_rank, int league_wp, int league_try, int league_box) {
  LeagueRank = league_rank;
  LeagueWP = league_wp;
  LeagueTry = league_try;
  LeagueBox = league_box;
}

int UserRecord::LEAGUE_GRADE_TO_INT(int winning_point) {
  int grade = 0;
  // Adds one for each limit reached: 29 points give 0, 150 give 3, and 1000 or more give 5.
  for (const int from : {30, 90, 150, 300, 1000}) grade += winning_point >= from;
  return grade;
}

void UserRecord::UpdateSummon(int summon_id, int summon_try, int summon_rank, const std::string& summon_hp) {
  SummonID = summon_id;
  SummonTry = summon_try;
  SummonRank = summon_rank;
  SummonHP = summon_hp;
}

int UserRecord::GetSummonCoreHP() const {
  int core = 0;
  // Parsing stops at the first comma, so "1500,300,300" gives 1500. An empty text leaves 0.
  std::from_chars(SummonHP.data(), SummonHP.data() + SummonHP.size(), core);
  return core;
}
