// Tests the conditions of lessons and research goals against a sample of `Feats`.
#include "data/player/feats.h"

#include <gmock/gmock.h>

#include "research/research_script.h"
#include "rules/raid_bosses.h"
#include "tutorial/click_school_script.h"

using raidBoss::rubout;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Lesson = ClickSchoolScript;
using Research = ResearchScript;

// The expected values below rest on this sample. Grades are stored from 0 but told from 1:
// TotalLeagueRank 3 becomes 4, TotalConquestRank 2 becomes 3, and the 4 in SummondRankList becomes
// 5.
Feats someFeats() {
  Feats feats;
  feats.hasBegunSchool = true;
  feats.stages = {1};
  feats.challenges[4] = 9;
  feats.challenges[5] = 12;
  feats.TotalLeagueRank = 3;
  feats.TotalConquestRank = 2;
  feats.SummondRankList[rubout] = 4;
  feats.HeroCollection = {2};
  feats.mods[thing::RARE] = 1;
  feats.legendaryItems = {3, 0, 2, 1};
  return feats;
}

}  // namespace

// Each case sets one condition of a lesson and names the goal it must yield, with the target
// before the value reached. Challenge world 105 reads challenges[5], 12 of 10, while a plain 5
// finds nothing. In a list of grades the first one other than "0" counts: {"0", "B", "C"} asks for
// B, which is 4 in the league and conquest but 5 against a summoned boss.
TEST(GoalsTest, LessonProgress) {
  const struct {
    void (*ask)(Lesson& lesson);
    Progress told;
    bool isReached;
  } cases[] = {
      {[](Lesson& it) { it.clearWorld = 1; }, {Feat::Stage, 1, 1}, true},
      {[](Lesson& it) { it.clearWorld = 2; }, {Feat::Stage, 1, 0}, false},
      {[](Lesson& it) { it.clearChallengeWorld = 105; }, {Feat::Challenge, 10, 12}, true},
      {[](Lesson& it) { it.clearChallengeWorld = 104; }, {Feat::Challenge, 10, 9}, false},
      {[](Lesson& it) { it.clearChallengeWorld = 5; }, {Feat::Challenge, 10, 0}, false},
      {[](Lesson& it) { it.clearLeague = {"0", "B", "C"}; }, {Feat::LeagueGrade, 4, 4}, true},
      {[](Lesson& it) { it.clearLeague = {"A", "B"}; }, {Feat::LeagueGrade, 5, 4}, false},
      {[](Lesson& it) { it.clearConquest = {"C"}; }, {Feat::ConquestGrade, 3, 3}, true},
      {[](Lesson& it) { it.clearConquest = {"B"}; }, {Feat::ConquestGrade, 4, 3}, false},
      {[](Lesson& it) { it.clearSummonID = rubout, it.clearSummonRank = {"B"}; }, {Feat::SummonGrade, 5, 5}, true},
      {[](Lesson& it) { it.clearSummonID = rubout, it.clearSummonRank = {"A"}; }, {Feat::SummonGrade, 6, 5}, false},
      {[](Lesson& it) { it.clearSummonID = 1, it.clearSummonRank = {"?"}; }, {Feat::SummonGrade, 1, 0}, false},
      {[](Lesson& it) { it.getHeroID = {2}; }, {Feat::Hero, 1, 1, 2}, true},
      {[](Lesson& it) { it.getHeroID = {4711}; }, {Feat::Hero, 1, 0, 4711}, false},
      {[](Lesson& it) { it.rareMod = 2; }, {Feat::Mod, 2, 1, thing::RARE}, false},
      {[](Lesson& it) { it.legendaryItem = 3; }, {Feat::Item, 3, 3, thing::LEGENDARY}, true},
      {[](Lesson& it) { it.legendaryItem = 3, it.legendaryItemGrade = 2; },
       {Feat::Item, 3, 2, thing::LEGENDARY},
       false},
  };
  for (const auto& [ask, told, isReached] : cases) {
    // The school goal comes first in each list, so the condition under test is the second element.
    Lesson lesson;
    ask(lesson);
    const std::vector<Progress> goals = lesson.progress(someFeats());
    EXPECT_THAT(goals, ElementsAre(Progress{Feat::School, 1, 1}, told)) << &told - &cases[0].told;
    EXPECT_EQ(areReached(goals), isReached);
  }

  // A grade of "0" sets no hurdle. Empty feats fail even so, because the school goal is still
  // open.
  Lesson nothing;
  nothing.clearLeague = nothing.clearConquest = {"0"};
  nothing.clearSummonRank = {"S"};  // without a boss
  EXPECT_TRUE(areReached(nothing.progress(someFeats())));
  EXPECT_FALSE(areReached(nothing.progress({}))) << "before the school begins";
}

TEST(GoalsTest, ResearchGoalProgressIsOrdered) {
  Research goal;
  goal.ClearLeague = goal.ClearSummon = goal.ClearConquest = "0";
  EXPECT_THAT(goal.progress({}), IsEmpty());

  // The fields are set in an order that differs from the expected one, so the order must come from
  // progress(). World adds both totals, 6 + 4 = 10, grade E is already met by a rank of 0, told as
  // 1, and exp 60 appears as Sync 20.
  goal.Sync = 5;
  goal.ClearDefence = 30;
  goal.ClearLeague = "E";
  goal.TotalWorld = 10;
  goal.TotalConquestHidden = 1;
  Feats feats;
  feats.TotalWorld = 6;
  feats.TotalWorldChallenge = 4;
  feats.exp = 60;
  EXPECT_THAT(goal.progress(feats), ElementsAre(Progress{Feat::World, 10, 10}, Progress{Feat::ConquestHidden, 1, 0},
                                                Progress{Feat::LeagueGrade, 1, 1}, Progress{Feat::DefenceRound, 30, 0},
                                                Progress{Feat::Sync, 5, 20}));
}
