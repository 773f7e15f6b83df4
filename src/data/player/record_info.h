// The player's statistics, as sent with the login. UserRecord inherits these records. A new value needs a field, and
// its key in FIELDS.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "rules/raid_bosses.h"

struct RecordInfo {
  int TotalWorld = 0, TotalWorldWin = 0, TotalWorldKill = 0, TotalWorldDeath = 0;
  int TotalWorldChallenge = 0, TotalWorldChallengeWin = 0, TotalWorldChallengeKill = 0, TotalWorldChallengeDeath = 0;
  int TotalLeague = 0, TotalLeagueWin = 0, TotalLeagueKill = 0, TotalLeagueDeath = 0;
  int TotalLeagueRank = 0;  // the best grade, 0 (E) to 5 (S)
  // TotalDefence counts rounds, not runs. TotalDefenceRound is the highest round that was won.
  int TotalDefence = 0, TotalDefenceRound = 0, TotalDefenceKill = 0, TotalDefenceDeath = 0;
  int TotalSummon = 0, TotalSummonWin = 0, TotalSummonKill = 0, TotalSummonDeath = 0;
  int TotalConquest = 0, TotalConquestWin = 0, TotalConquestKill = 0, TotalConquestDeath = 0;
  int TotalConquestRank = 0;  // the highest unlocked grade, 0 (E) to 5 (S)
  // Missions completed, hidden places conquered. Research goals can ask for them, but the server doesn't count them.
  int TotalConquestMission = 0, TotalConquestHidden = 0;
  int TotalCompetition = 0, TotalCompetitionWin = 0, TotalCompetitionKill = 0, TotalCompetitionDeath = 0;

  int DailyWorld = 0, DailyWorldWin = 0;
  int DailyLeague = 0, DailyLeagueWin = 0;
  int DailyDefence = 0;  // rounds of the defence, for missions
  int DailySummon = 0, DailySummonWin = 0;
  int DailyDefencePlay = 0;  // runs of the defence, for the daily limit
  int extraDailyPlays = 0;   // daily plays on top of `islandPlaysADay`

  int SummonID = 0, SummonTry = 0, SummonRank = 0;
  std::string SummonHP;  // hit points of the boss and its parts: "1500,300,300"
  // The best rank against each boss, 0 ("?") to 6 (S).
  std::map<int, int> SummondRankList{{raidBoss::overdue, 0},
                                     {raidBoss::rubout, 0},
                                     {raidBoss::mildew, 0},
                                     {raidBoss::dogear, 0},
                                     {raidBoss::bookworm, 0}};

  int FellowshipSummonExp = 0, FellowshipSummonLv = 0;
  int FellowshipDefenceExp = 0, FellowshipDefenceLv = 0;
  int FellowshipConquestCompetitionExp = 0, FellowshipConquestCompetitionLv = 0;

  FIELDS((TotalWorld, "t_w"), (TotalWorldWin, "t_w_w"), (TotalWorldKill, "t_w_k"), (TotalWorldDeath, "t_w_d"),
         (TotalWorldChallenge, "t_w_c"), (TotalWorldChallengeWin, "t_w_c_w"), (TotalWorldChallengeKill, "t_w_c_k"),
         (TotalWorldChallengeDeath, "t_w_c_d"), (TotalLeague, "t_l"), (TotalLeagueWin, "t_l_w"),
         (TotalLeagueKill, "t_l_k"), (TotalLeagueDeath, "t_l_d"), (TotalLeagueRank, "t_l_r"), (TotalDefence, "t_d"),
         (TotalDefenceRound, "t_d_r"), (TotalDefenceKill, "t_d_k"), (TotalDefenceDeath, "t_d_d"), (TotalSummon, "t_s"),
         (TotalSummonWin, "t_s_w"), (TotalSummonKill, "t_s_k"), (TotalSummonDeath, "t_s_d"), (TotalConquest, "t_q"),
         (TotalConquestWin, "t_q_w"), (TotalConquestKill, "t_q_k"), (TotalConquestDeath, "t_q_d"),
         (TotalConquestRank, "t_q_r"), (TotalCompetition, "t_p"), (TotalCompetitionWin, "t_p_w"),
         (TotalCompetitionKill, "t_p_k"), (TotalCompetitionDeath, "t_p_d"), (DailyWorld, "d_w"),
         (DailyWorldWin, "d_w_w"), (DailyLeague, "d_l"), (DailyLeagueWin, "d_l_w"), (DailyDefence, "d_d"),
         (DailySummon, "d_s"), (DailySummonWin, "d_s_w"), (DailyDefencePlay, "d_d_p"), (SummonID, "s_id"),
         (SummonTry, "s_try"), (SummonRank, "s_rank"), (SummonHP, "s_hp"), (FellowshipSummonExp, "s_f_e"),
         (FellowshipSummonLv, "s_f_l"), (FellowshipDefenceExp, "d_f_e"), (FellowshipDefenceLv, "d_f_l"),
         (FellowshipConquestCompetitionExp, "q_p_f_e"), (FellowshipConquestCompetitionLv, "q_p_f_l"),
         (SummondRankList[raidBoss::overdue], "t_s_r_9400"), (SummondRankList[raidBoss::rubout], "t_s_r_9410"),
         (SummondRankList[raidBoss::mildew], "t_s_r_9420"), (SummondRankList[raidBoss::dogear], "t_s_r_9430"),
         (SummondRankList[raidBoss::bookworm], "t_s_r_9440"), (extraDailyPlays, "a_c_c"))
};

// Numbers of today's victories and missions that earned experience.
struct ExpInfo {
  int ExpWorldWin = 0, ExpChallengeWin = 0, ExpLeagueWin = 0, ExpSummonWin = 0, ExpDefenceWin = 0, ExpMission = 0;
  FIELDS((ExpWorldWin, "w_n_w"), (ExpChallengeWin, "w_c_w"), (ExpLeagueWin, "l_w"), (ExpSummonWin, "s_w"),
         (ExpDefenceWin, "d_w"), (ExpMission, "m"))
};

// Counts for research goals and lessons.
struct SchoolInfo {
  int TotalAttendance = 0;
  int OverclockFail = 0;
  int SupplyBreak = 0;
  std::vector<int> HeroCollection;  // every hero that the player has ever owned, each once
  int BallOpen = 0, BallSuperOpen = 0, LeagueBoxOpen = 0;
  int TotalLeagueOne = 0;  // weeks that the player has ended in first place in the league
  std::string LeagueObtainDate;
  // Numbers of things that were split into chips, by rank.
  int NormalItemSplitCount = 0, RareItemSplitCount = 0;
  int NormalModSplitCount = 0, RareModSplitCount = 0, LegendaryModSplitCount = 0;
  int NormalSpraySplitCount = 0, RareSpraySplitCount = 0;
  int ItemCombineCount = 0, ModCombineCount = 0, HeroCombineCount = 0;
  int ModResearchCount = 0, ItemResearchCount = 0;
  int TotalExplorationCount = 0;
  int MythologyExplorationCount = 0, LiteratureExplorationCount = 0, HistoryExplorationCount = 0;

  FIELDS((TotalAttendance, "t_a"), (OverclockFail, "o_f"), (SupplyBreak, "s_b"), (HeroCollection, "h_c"),
         (BallOpen, "b_o"), (BallSuperOpen, "s_b_o"), (LeagueBoxOpen, "l_b_o"), (TotalLeagueOne, "l_o"),
         (LeagueObtainDate, "l_o_d"), (NormalItemSplitCount, "n_i_t_c"), (RareItemSplitCount, "r_i_t_c"),
         (NormalModSplitCount, "n_m_t_c"), (RareModSplitCount, "r_m_t_c"), (LegendaryModSplitCount, "l_m_t_c"),
         (NormalSpraySplitCount, "n_s_t_c"), (RareSpraySplitCount, "r_s_t_c"), (ItemCombineCount, "i_m"),
         (ModCombineCount, "m_m"), (HeroCombineCount, "h_m"), (ModResearchCount, "m_r"), (ItemResearchCount, "i_r"),
         (TotalExplorationCount, "e"), (MythologyExplorationCount, "e_m"), (LiteratureExplorationCount, "e_f"),
         (HistoryExplorationCount, "e_h"))
};
