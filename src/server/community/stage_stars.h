// Shares out the stars that a stage is worth. Players are paid for their share of the stage's goal as soon as it is
// certain, in whatever order they report. Stars are never taken back.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

class ConquestScript;
struct BattleReport;

// Rounds the numbers to integers that add up to the same sum, by the largest-remainder method.
std::vector<int> inWhole(const std::vector<double>& parts);

class StageStars {
 public:
  using Deeds = std::map<std::string, double>;  // by player: the share of the stage's goal that was done

  explicit StageStars(const ConquestScript& stage);

  // `all` is the sum of all deeds, with those that can still be added. Returns the new stars of those who can be paid
  // now.
  std::map<std::string, int> shareOut(Deeds deeds, double all,
                                      const std::function<bool(const std::string&)>& canBePaid);
  int paidTo(const std::string& who) const;

  // Stars for an extra task, in addition to the player's share.
  static constexpr int ofAMission = 3;
  static bool isDone(int mission, const BattleReport& victory);

 private:
  int worth_;
  std::map<std::string, int> paid_;
};
