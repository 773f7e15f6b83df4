// How the computer's players fight along in a conquest: where each goes, and what his battles come to. These are drawn,
// with the chances of a party as strong as its grade asks.
#pragma once

#include <map>

#include "server/community/conquest_map.h"
#include "server/dice.h"

class ConquestRivals {
 public:
  // Who fights on a stage now.
  struct Crowd {
    int players = 0, rivals = 0;
    int all() const { return players + rivals; }
  };
  struct Battle {
    bool isWon = false;
    int progress = 0;   // towards the goal of a stage without a boss
    double struck = 0;  // a part of the boss
  };

  static constexpr double shortestRest = 10, longestRest = 25;  // seconds

  ConquestRivals(const ConquestMap& map, Dice& dice) : map_(map), dice_(dice) {}

  int choose(const std::map<int, Crowd>& crowds, bool mayHelpAtThrone) const;  // a stage; 0: none
  double lengthOfBattle(int stage) const;                                      // seconds
  double rest() const;                                                         // likewise
  // `left` is a part of the goal, as is how far he may help against the king.
  Battle fight(int stage, double left, double help) const;
  // The last blow at the king, and most of the others, are the players'.
  static double helpLeft(double ownDeeds, double deedsOfAll);

 private:
  const ConquestMap& map_;
  Dice& dice_;
};
