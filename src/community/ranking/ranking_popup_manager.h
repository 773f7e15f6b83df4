// The popup with the best players of a mode.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "data/player/ranking_info.h"

class RankingDescText : public engine::Component {
  COMPONENT(RankingDescText, engine::Component)

  struct Entry {
    int rank;
    TopRanking player;
    bool hasRound;
  };
  void SetData(const Entry& entry);

  engine::Ref<engine::Text> Rank, Nickname, Desc, MaxRound;
  engine::Ref<engine::Image> Medal;
  std::vector<engine::Ref<engine::Sprite>> medals;  // for the first places
  GameObject Own;
  FIELDS(Rank, Nickname, Desc, MaxRound, Medal, medals, Own)
};

class RankingPopupManager : public engine::Component {
  COMPONENT(RankingPopupManager, engine::Component)
  using DescText = RankingDescText;

  enum RANKING_KIND { DEFAULT, DEFENCE };  // DEFENCE also shows the highest round of each player
  // Fills and shows the lobby's popup. The order of `list` is the ranking.
  static void SetRankingList(RANKING_KIND kind, const std::vector<TopRanking>& list);

  engine::Ref<engine::List> Rows;
  GameObject NoRanking;
  FIELDS(Rows, NoRanking)
};
