// How rivals take part in a conquest: which stage each one chooses, and how his battles end. Both are drawn at random.
// The chances are those of a party that is as strong as the grade requires.
#pragma once

#include <map>

#include "server/community/conquest_map.h"
#include "server/dice.h"

class ConquestRivals {
 public:
  // How many players and rivals are fighting on a stage.
  struct Crowd {
    int players = 0, rivals = 0;
    int all() const { return players + rivals; }
  };
  struct Battle {
    bool isWon = false;
    int progress = 0;   // towards the goal of a stage without a boss
    double damage = 0;  // share of the boss's hit points
  };

  static constexpr double shortestRest = 10, longestRest = 25;  // seconds

  ConquestRivals(const ConquestMap& map, Dice& dice) : map_(map), dice_(dice) {}

  int choose(const std::map<int, Crowd>& crowds, bool mayHelpAtThrone) const;  // a stage; 0: none
  double lengthOfBattle(int stage) const;                                      // seconds
  double rest() const;                                                         // seconds
  // `left` is the share of the stage's goal that is left, `help` the share that the rival may still take from the king.
  Battle fight(int stage, double left, double help) const;
  // Returns the share that a rival may still take from the king. The rest of him, and the last blow, are left to the
  // players.
  static double helpLeft(double ownDeeds, double deedsOfAll);

 private:
  const ConquestMap& map_;
  Dice& dice_;
};
