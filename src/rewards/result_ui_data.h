// What one battle has brought, for the result screen. So far that of a world stage, without its texts.
#pragma once

#include <string>
#include <vector>

#include "community/ranking_info.h"
#include "core/game_master.h"

class ResultUIData {
 public:
  GameMaster::SceneType kind = GameMaster::UIFLOW;
  std::string title;
  bool isWin = false;
  int exp = 0, gold = 0, ball = 0;
  int spray_id = 0, mod_id = 0, item_id = 0;  // 0: none
  int point = 0, point_ranking = 0;
  int my_top_point = 0, my_top_ranking = 0;
  std::vector<TopRanking> top_point_ranking_list;

  void initStage();

  void AddExp(int value) { exp = value; }
  void AddGold(int value) { keepPositive(gold, value); }
  void AddBall(int value) { keepPositive(ball, value); }
  void AddSpray(int value) { keepPositive(spray_id, value); }
  void AddMod(int value) { keepPositive(mod_id, value); }
  void AddItem(int value) { keepPositive(item_id, value); }
  void AddPoint(int points, int ranking);
  void AddMyTopPoint(int points, int ranking);
  void AddTopPointRankingList(const std::vector<TopRanking>& list) { top_point_ranking_list = list; }

 private:
  static void keepPositive(int& reward, int value) {
    if (value > 0) reward = value;
  }
};
