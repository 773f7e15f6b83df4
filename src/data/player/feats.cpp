/*
 * Turns a set of conditions into goals that pair what is required with what the player has
 * reached, after bringing both sides to the same scale so that they can be compared as numbers.
 */
#include "data/player/feats.h"

#include <algorithm>

#include "rules/grades.h"

namespace {

// Returns the place of the highest of the grades in `letters`, from 1; 0 if no grade is required.
template <class Letters>
int highest(const Letters& letters, const std::vector<std::string>& grades) {
  int found = 0;
  for (const std::string& grade : grades)
    if (grade != "0") found = std::max(found, placeOf(letters, grade, 0) + 1);
  return found;
}

int gradeAgainst(int boss, const Feats& feats) {
  // The stored rank counts from 0, so 1 is added to match the places that `highest` returns. 0 is
  // left for a boss without an entry.
  const auto best = feats.SummondRankList.find(boss);
  return best == feats.SummondRankList.end() ? 0 : best->second + 1;
}

}  // namespace

void ask(std::vector<Progress>& goals, const RequiredResults& bests, const Feats& feats) {
  // Challenge 103 is looked up at index 3. Without a challenge, 0 - 100 wraps around to a huge
  // index, which the size check turns into 0 wins.
  const auto challenge = std::size_t(bests.challenge - 100);
  const int won = challenge < feats.challenges.size() ? feats.challenges[challenge] : 0;
  ask(goals,
      {{Feat::Stage, bests.stage > 0, feats.stages.contains(bests.stage)},
       {Feat::Challenge, bests.challenge > 0 ? stagesToMaster : 0, won},
       {Feat::LeagueGrade, highest(leagueGrades, bests.league), feats.TotalLeagueRank + 1},
       {Feat::DefenceRound, bests.defenceRound, feats.TotalDefenceRound},
       {Feat::SummonGrade, bests.boss > 0 ? highest(summonGrades, bests.summon) : 0, gradeAgainst(bests.boss, feats)},
       {Feat::ConquestGrade, highest(conquestGrades, bests.conquest), feats.TotalConquestRank + 1}});
}
