// Tables of tutorial steps and lessons, and the conditions for opening and completing a lesson.
#include "data/player/ui_data_manager.h"
#include "data/player_test.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "rules/raid_bosses.h"
#include "tutorial/click_school_script.h"
#include "tutorial/tutorial_manager.h"

namespace {

using Lesson = ClickSchoolScript;

struct TutorialTablesTest : PlayerTest {
  TutorialTablesTest() { login(); }
  // tutorialInfo is static and outlives the fixture, so it is reset here to keep one test's
  // progress out of the next.
  ~TutorialTablesTest() override { TutorialManager::tutorialInfo = {}; }

  // Registers the text under the script's name before INIT reads it. The result is false if the
  // table is rejected.
  template <class Script>
  bool load(const std::string& text) {
    content->add(Script::GET_SCRIPT_NAME(), text);
    return Script::INIT();
  }

  // Returns a row of zeros except for the given cells.
  using Cell = std::pair<std::size_t, std::string>;
  // For example, row(5, 7, {{3, "1"}}) gives "7,0,0,1,0" and a newline, which replaces the last
  // comma. Columns count from 0 and must be below the given number, as they aren't checked.
  static std::string row(std::size_t columns, int id, const std::vector<Cell>& cells) {
    std::vector<std::string> all(columns, "0");
    all[0] = std::to_string(id);
    for (const auto& [column, text] : cells) all[column] = text;
    std::string line;
    for (const std::string& cell : all) line += cell + ",";
    line.back() = '\n';
    return line;
  }
  static std::string step(int id, const std::string& sort) { return row(34, id, {{3, sort}}); }
  static std::string lesson(int id, const std::vector<Cell>& cells) { return row(59, id, cells); }

  // Each call replaces the whole lesson table with lesson 5, then judges it by the player's
  // present state.
  bool isComplete(const std::vector<Cell>& goals) {
    EXPECT_TRUE(load<Lesson>(lesson(5, goals)));
    return Lesson::GET(5)->IsComplete();
  }
};

}  // namespace

TEST_F(TutorialTablesTest, FirstLoginEndsWithItsLastStep) {
  UIDataManager::Instance()->Init();  // loads the texts
  EXPECT_EQ(TutorialScript::GET(106)->left_hero_keyword,
            (std::vector<std::string>{"Close combat", "All-rounder", "Sturdy"}));

  // Sort 1 has the ids 40 and 1, out of order and followed by an empty line. The result is 40:
  // neither the last one read, 1, nor the highest of all sorts, 300.
  ASSERT_TRUE(load<TutorialScript>(step(40, "1") + step(1, "1") + "\n" + step(300, "3")));
  EXPECT_EQ(TutorialScript::LAST_TUTORIAL_ID(), 40);
  // A repeated id rejects the table and leaves nothing of the earlier one: the last id falls back
  // to 0 and step 1 is gone.
  EXPECT_FALSE(load<TutorialScript>(step(1, "1") + step(1, "2")));
  EXPECT_EQ(TutorialScript::LAST_TUTORIAL_ID(), 0);
  EXPECT_EQ(TutorialScript::GET(1), nullptr);
}

TEST_F(TutorialTablesTest, LessonsOpenInOrder) {
  ASSERT_TRUE(load<Lesson>(lesson(1, {{2, "1"}, {8, "3"}}) + lesson(2, {{2, "2"}, {8, "x;3"}}) +
                           lesson(3, {{1, "1"}, {2, "3"}}) + lesson(4, {{1, "1;50"}, {2, "3"}})));
  const auto open = [] {
    std::vector<int> ids;
    for (const auto& row : Lesson::GetIDList())
      if (row->IsOpen()) ids.push_back(row->id);
    return ids;
  };
  TutorialManager::tutorialInfo = {};
  EXPECT_EQ(open(), (std::vector{1, 2}));
  record.AddRewardSchoolID(1);
  // Lesson 4 opens after this tutorial and the reward for lesson 1 together; lesson 3 stays closed
  // until lesson 2 is rewarded.
  TutorialManager::tutorialInfo.complete_tutorial = {TutorialScript::SORT::FIRST_CLAN_VIEW};
  EXPECT_EQ(open(), (std::vector{1, 2, 4}));
  record.AddRewardSchoolID(2);  // lesson 2 isn't open any more; lesson 1 can be repeated
  EXPECT_EQ(open(), (std::vector{1, 3, 4}));

  // Lessons 3 and 4 share a sort, and neither has been rewarded, so COLLECT isn't clear.
  EXPECT_EQ(Lesson::GET_LIST(Lesson::SORT::COLLECT).size(), 2u);
  EXPECT_TRUE(record.IsAllClickSchoolSortClear(Lesson::SORT::VICTORY));
  EXPECT_FALSE(record.IsAllClickSchoolSortClear(Lesson::SORT::COLLECT));
  EXPECT_FALSE(load<Lesson>(lesson(1, {{2, "5"}})));
}

TEST_F(TutorialTablesTest, WorldMissionsOpenLessons) {
  const TableRow<Lesson> any = Lesson::GET_LIST().front();
  const auto isOpen = [&] { return any->CheckOpenSort(Lesson::OPEN_SORT::TUTORIAL_80_COMPLETE); };
  // The completed tutorial alone isn't enough, and neither is the mission once tutorialInfo is
  // emptied: the condition needs both.
  TutorialManager::tutorialInfo.complete_tutorial = {TutorialScript::SORT::WORLD_PLAY_100};
  user.StageSuperballReward(1);
  EXPECT_FALSE(isOpen());
  record.SetWorldMission({{.i = 3}});
  EXPECT_TRUE(isOpen());
  TutorialManager::tutorialInfo = {};
  EXPECT_FALSE(isOpen());
}

TEST_F(TutorialTablesTest, LessonNeedsAllGoals) {
  EXPECT_FALSE(isComplete({}));  // the school hasn't begun
  // Has to come before the cases below, because without it even a lesson with no goals is
  // incomplete.
  record.AddRewardSchoolID(1);
  EXPECT_TRUE(isComplete({}));

  // The grade is read from the table so that the cases can ask for exactly this grade and for one
  // more.
  const int item = first<ItemScript>(UIDefine::LEGENDARY), grade = ItemScript::GET(item)->Grade;
  user.IncItem(item, 1);
  user.IncMod(first<ModScript>(UIDefine::RARE), 4);  // copies of one mod count once
  user.SetStageNow(1, 99);
  for (int stage = 1; stage <= 10; ++stage) user.SetCompleteChallenge(stage, 5);
  user.Gold = 500;
  record.UpdateSummondRankFellowship(raidBoss::rubout, 4);
  record.UpdateGetHeroID(2);
  record.HistoryExplorationCount = 3;

  // Each pair holds goals that the state above meets and goals that it misses, often by one. In
  // the last pair, 3 explorations satisfy column 52 both times, but 500 gold misses 501, so one
  // unmet goal is enough to fail.
  const struct {
    std::vector<Cell> reached, missed;
  } cases[] = {
      {{{10, "1"}}, {{10, "2"}}},
      {{{11, "105"}}, {{11, "104"}}},
      {{{13, "9410"}, {14, "0;C;B"}}, {{13, "9410"}, {14, "B;A"}}},
      {{{17, "2;x"}}, {{17, "2;3"}}},
      {{{17, "0"}}, {{17, "4711"}}},  // a goal with an unknown hero is never reached
      {{{19, "1"}}, {{19, "2"}}},
      {{{24, std::to_string(grade)}, {25, "1"}}, {{24, std::to_string(grade + 1)}, {25, "1"}}},
      {{{52, "3"}}, {{52, "4"}}},
      {{{31, "500"}, {52, "3"}}, {{31, "501"}, {52, "3"}}},
  };
  for (const auto& [reached, missed] : cases) {
    EXPECT_TRUE(isComplete(reached)) << reached[0].first;
    EXPECT_FALSE(isComplete(missed)) << missed[0].first;
  }
}
