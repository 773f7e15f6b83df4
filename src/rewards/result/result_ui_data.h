// The outcome of one battle. The code that handles the end of a battle calls the `init` function of its mode, adds what
// the server reports, and hands the record to the result screen. Call `init` before the screen opens: it reads how many
// repeats are left, and the screen uses up one of them.
#pragma once

#include <string>
#include <vector>

#include "battle/loading/scene_type.h"
#include "data/player/ranking_info.h"
#include "modes/campaign/league/league_requests.h"

class ResultUIData {
 public:
  SceneTypes::SceneType kind = SceneTypes::UIFLOW;
  std::string title;    // one line: "Battle 2 [World] The Margin"
  int repeatCount = 0;  // position in a run of battles, from 1; 0 in a conquest
  bool isWin = false;
  int exp = 0, gold = 0, ball = 0;
  int spray_id = 0, mod_id = 0, item_id = 0;  // 0: none, or equipped by now

  int point = 0, point_ranking = 0;
  int my_top_point = 0, my_top_ranking = 0;
  std::vector<TopRanking> top_point_ranking_list;

  // League only.
  int win_point = 0, box_point = 0;  // gained in this battle
  int my_win_point = 0, league_ranking = 0;
  std::string league_grade, league_before_grade;
  bool isGradeUp = false;
  std::vector<TopRanking> top_league_ranking_list;

  void initStage();
  void initLeague();
  void initSummon(int beforeHp);  // beforeHp: the boss's hit points when the battle began
  void initDefence();
  void initFriendly();
  void initConquest();
  static std::string summonedBoss(float hp);  // "VS Mildew 40%"

  void AddExp(int value) { exp = value; }
  void AddGold(int value) { keepPositive(gold, value); }
  void AddBall(int value) { keepPositive(ball, value); }
  void AddSpray(int value) { keepPositive(spray_id, value); }
  void AddMod(int value) { keepPositive(mod_id, value); }
  void AddItem(int value) { keepPositive(item_id, value); }
  void AddPoint(int points, int ranking);
  void AddMyTopPoint(int points, int ranking);
  void AddTopPointRankingList(const std::vector<TopRanking>& list) { top_point_ranking_list = list; }
  void AddLeague(int winPoint, int myWinPoint, int ranking);
  void AddBoxPoint(int boxPoint) { box_point = boxPoint; }
  void AddLeagueWinPoint(int beforePoint, int afterPoint);
  void AddLeagueTopRankingList(const LeagueEnd::LeagueRank& list);

  bool isLeagueGradeUp() const { return isGradeUp; }
  // Whether the score is shown with its place in a ranking: not for friendly battles, and on the world map only for
  // challenges.
  bool isRanked() const;

  std::string GetGoldString() const;
  std::string GetBallString() const;
  std::string GetSprayString() const { return "x 1"; }
  std::string GetBoxPointString() const { return "x" + std::to_string(box_point); }
  std::string GetPointString() const;
  std::string GetWinPointString() const;
  std::string GetMyRankingString() const;
  std::string GetMyLeagueRankingString() const;
  // Points of the player at that place, from 1; empty if the list is shorter.
  std::string GetTopRankingPointString(int ranking) const;
  std::string GetLeagueTopRankingString(int ranking) const;

 private:
  void mark(SceneTypes::SceneType scene, int ordinal, const char* modeKey, const std::string& subject);
  static void keepPositive(int& reward, int value) {
    if (value > 0) reward = value;
  }
};
