// Results of a hero in the battles of all players, as sent by the server: battles, victories, and its place among all
// heroes, from 1.
#pragma once

#include <cstdint>

// Plain storage from which HeroData inherits. HeroRecord::setRecord fills it through pointers to
// these members, so setters of the same kind must keep the same signature. All numbers are 0 until
// the first results arrive.
struct HeroRecords {
  using Long = std::int64_t;

  // The texts about a hero compare the battle counts with a minimum before they show the victories
  // or the place.
  Long WorldCountFromServer = 0, WorldWinFromServer = 0;
  Long LeagueCountFromServer = 0, LeagueWinFromServer = 0;
  Long DefenceCountFromServer = 0, DefenceWinFromServer = 0;
  Long SummonCountFromServer = 0, SummonWinFromServer = 0;
  Long ConquestCountFromServer = 0, ConquestWinFromServer = 0;
  Long CompetitionCountFromServer = 0, CompetitionWinFromServer = 0;
  // These places are worked out by rankHeroes from the victories of all heroes; 0 means that no
  // ranking has been made yet.
  int WorldRankFromServer = 0;
  int LeagueRankFromServer = 0;
  int DefenceRankFromServer = 0;
  int SummonRankFromServer = 0;
  int ConquestRankFromServer = 0;
  int CompetitionRankFromServer = 0;

  // Battles and victories are set in one call, so that they come from the same reply.
  void SetWorldFromServer(Long count, Long win) { WorldCountFromServer = count, WorldWinFromServer = win; }
  void SetLeagueFromServer(Long count, Long win) { LeagueCountFromServer = count, LeagueWinFromServer = win; }
  void SetDefenceFromServer(Long count, Long win) { DefenceCountFromServer = count, DefenceWinFromServer = win; }
  void SetSummonFromServer(Long count, Long win) { SummonCountFromServer = count, SummonWinFromServer = win; }
  void SetConquestFromServer(Long count, Long win) { ConquestCountFromServer = count, ConquestWinFromServer = win; }
  void SetCompetitionFromServer(Long count, Long win) {
    CompetitionCountFromServer = count, CompetitionWinFromServer = win;
  }
  // The places have separate setters, because they can be determined only after the victories of
  // all heroes are stored.
  void SetWorldRankFromServer(int rank) { WorldRankFromServer = rank; }
  void SetLeagueRankFromServer(int rank) { LeagueRankFromServer = rank; }
  void SetDefenceRankFromServer(int rank) { DefenceRankFromServer = rank; }
  void SetSummonRankFromServer(int rank) { SummonRankFromServer = rank; }
  void SetConquestRankFromServer(int rank) { ConquestRankFromServer = rank; }
  void SetCompetitionRankFromServer(int rank) { CompetitionRankFromServer = rank; }
};
