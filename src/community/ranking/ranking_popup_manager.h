// The popup with the best players of a mode. So far it doesn't open.
#pragma once

#include <vector>

#include "community/ranking/ranking_info.h"
#include "lobby/not_yet.h"

class RankingPopupManager {
 public:
  enum KIND { DEFAULT, DEFENCE };
  static void SetRankingList(KIND, const std::vector<TopRanking>&) { TellNotYetWritten(); }
};
