// The stars that a stage is worth. Each who has done something for it gets his share as soon as it is certain, whoever
// reports first, and nobody gives one back.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

class ConquestScript;
struct BattleReport;

// The nearest whole numbers that add up as these do: what they leave over goes to the largest remainders.
std::vector<int> inWhole(const std::vector<double>& parts);

class StageStars {
 public:
  using Deeds = std::map<std::string, double>;  // by who has done them, as parts of the goal

  explicit StageStars(const ConquestScript& stage);

  // `all` is what all have done, together with what may still come. Returns the new stars of those who can be paid now.
  std::map<std::string, int> shareOut(Deeds deeds, double all,
                                      const std::function<bool(const std::string&)>& canBePaid);
  int paidTo(const std::string& who) const;

  // An extra task pays who fulfils it, beside his share.
  static constexpr int ofAMission = 3;
  static bool isDone(int mission, const BattleReport& victory);

 private:
  int worth_;
  std::map<std::string, int> paid_;
};
