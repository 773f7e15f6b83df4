// Drop chances. The popups display these numbers, and the server uses them.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>

namespace drop_chances {

// Chances of the kinds, if one thing drops.
struct Split {
  float mod, item, spray;
};

// For winning a stage. The lists for challenges are by level; 0 is the stage itself.
constexpr Split worldDropRate{0.5f, 0.49f, 0.01f};
constexpr float normalRareModDropRate = 0.01f, normalRareItemDropRate = 0.2f;
constexpr std::array challengeSuperModDropRate{0.f,     0.0005f, 0.001f,  0.0015f, 0.002f,
                                               0.0025f, 0.003f,  0.0035f, 0.004f,  0.0045f};  // of each super mod
constexpr float challengeLegendaryItemDropRate = 0.002f;  // of each item whose grade is the challenge's level

// For a box of the league.
constexpr Split leagueDropRate{0.96f, 0.03f, 0.01f};
constexpr float leagueLegendaryItemDropRate = 0.1f, leagueSuperModDropRate = 0.003f;
constexpr int leagueItemGrade = 2;

// For defeating a raid's boss. Rank 1 is E, rank 0 means that no boss is summoned.
constexpr float summonSuperModDropRate(int rank) {
  constexpr std::array rates{0.001f, 0.005f, 0.01f, 0.02f, 0.03f, 0.1f};
  return rank >= 1 && rank <= int(rates.size()) ? rates[std::size_t(rank - 1)] : 0;
}

// For a round of the defence. The chance of the hundredth round isn't in the displayed lists, because no run begins
// with it.
constexpr float hundredthRoundSuperModDropRate = 0.011f;
constexpr float defenceSuperModDropRate(int round) {
  constexpr std::array defenceStartRound{0, 10, 20, 30, 40, 50, 60, 70, 80, 90, 96, 100};
  constexpr std::array rates{0.f, 0.0004f, 0.0008f, 0.0012f, 0.0016f, 0.002f, 0.0028f, 0.004f, 0.006f, 0.008f, 0.01f};
  for (std::size_t tier = 0; tier < rates.size(); ++tier)
    if (round < defenceStartRound[tier + 1]) return rates[tier];
  return 0;
}

// For a super ball.
constexpr float superBallModDropRate = 0.42f, superBallSuperModDropRate = 0.02f;
constexpr float superBallItemDropRate = 0.52f, superBallLegendaryItemDropRate = 0.1f;
constexpr std::array superBallLegendaryRankItemDropRate{0.1f,   0.57f,   0.254889f, 0.05f,    0.02f,
                                                        0.005f, 0.0001f, 0.00001f,  0.000001f};  // by grade, from 1
constexpr float superBallLegendaryRate(int grade) {  // at least the smallest value that the list can display
  return std::max(0.00001f, superBallItemDropRate * superBallLegendaryItemDropRate *
                                superBallLegendaryRankItemDropRate[std::size_t(grade - 1)]);
}
constexpr int superBallLegendaryGrades = int(superBallLegendaryRankItemDropRate.size());
constexpr float superBallSprayDropRate = 0.05f, superBallHeroDropRate = 0.03f, superBallSkinDropRate = 0.03f;
constexpr float superBallNormalSkinDropRate = 0.95f, superBallRareSkinDropRate = 0.05f;
constexpr int guaranteedHeroBall = 30;  // the thirtieth super ball since the last hero contains one, if any is missing

}  // namespace drop_chances
