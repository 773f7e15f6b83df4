/*
 * Plays through the book with its quiz and its tips by pressing objects and letting time pass. The
 * book chooses between start view and tips when it opens, so a test that depends on the install
 * time must set it before open(). During a quiz, question() leads from the displayed text back to
 * the table row, which tells voteLeft() on which side the left hero's answer stands.
 */
#include "app/start/patch_scene_prefab.h"

#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "game_test.h"

using namespace engine;

namespace {

// Opens the book that the start scene shows during a download.
struct PatchSceneTest : GameTest {
  Ref<PatchScenePrefab> book;

  void open() {
    loadScene("GameStart");
    app->runFor(0.5f);
    findPath("Screen/popupLang")->setActive(false);
    findPath("Screen/mainPanel")->setActive(true);
    book = findFirst<PatchScenePrefab>(SceneObject::Search::All);
    book->Open();
    app->runFor(0.5f);
  }
  // Waits 0.6 seconds after the press, because a press that follows too soon is ignored, as
  // SecondClickIsIgnored shows. A failed ASSERT leaves just this function, not the calling test.
  void click(const std::string& path) {
    ASSERT_EQ(press(path), "");
    app->runFor(0.6f);
  }
  // The displayed text has a prefix that ends in ": ", so the end of the text is compared. The
  // result is null if no question is displayed, and callers use it unchecked.
  TableRow<PatchHeroQAScript> question() const {
    for (const auto& row : PatchHeroQAScript::GET_LIST())
      if (book->question->text().ends_with(": " + row->question())) return row;
    return nullptr;
  }
  // Votes for the hero on the left.
  void voteLeft() { click(question()->answer1_hero % 2 == 1 ? "Left answer" : "Right answer"); }
};

}  // namespace

TEST_F(PatchSceneTest, QuizIsDecidedBySixVotes) {
  open();
  EXPECT_TRUE(book->startView->active());
  click("startView/Words/Begin");
  const int quiz = question()->question_type;
  // Quiz n belongs to heroes 2n-1 and 2n. The list counts from zero, the title table from one: for
  // quiz 3, the left hero has index 4 here and title row 5 below.
  const Ref<Sprite> clear = book->HeroList[std::size_t(2 * quiz - 2)];
  for (int votes = 0; votes < 6; ++votes) {
    ASSERT_TRUE(book->quizView->active());
    // Checked before the vote, so the bar is expected to go from 0 to 5/6. The sixth vote closes
    // the quiz.
    EXPECT_FLOAT_EQ(book->leftVotes->localScale().y, float(votes) / 6);
    EXPECT_NE(book->leftHero->sprite(), clear);
    voteLeft();
  }
  EXPECT_TRUE(book->homeView->active());
  EXPECT_EQ(book->resultHero->sprite(), clear);
  EXPECT_EQ(book->result->text(), PatchHeroTitleScript::GET(2 * quiz - 1)->result());
  EXPECT_EQ(book->keywords[1]->text(), PatchHeroTitleScript::GET(2 * quiz - 1)->desc()[1]);

  // The next quiz is another one. Without votes, the second hero wins.
  click("homeView/Words/Again");
  const int next = question()->question_type;
  EXPECT_NE(next, quiz);
  click("homeButton");
  EXPECT_EQ(book->result->text(), PatchHeroTitleScript::GET(2 * next)->result());
}

TEST_F(PatchSceneTest, SecondClickIsIgnored) {
  open();
  click("startView/Words/Begin");
  const std::string first = book->question->text();
  ASSERT_EQ(press("Left answer"), "");
  app->runFor(0.3f);
  ASSERT_EQ(press("Right answer"), "");
  app->runFor(0.3f);
  EXPECT_NE(book->question->text(), first);
  // The sum of both bars is compared because the left button's answer can belong to either hero.
  // Two counted votes would give 2/6.
  EXPECT_FLOAT_EQ(book->leftVotes->localScale().y + book->rightVotes->localScale().y, 1.f / 6);
}

TEST_F(PatchSceneTest, TipsAreShownToExperiencedPlayers) {
  const struct {
    TimeSpan since;
    bool tips;
  } cases[] = {{std::chrono::days(3) - std::chrono::minutes(1), false},
               {std::chrono::days(3) + std::chrono::minutes(1), true}};
  for (const auto& [since, tips] : cases) {
    // One minute on either side of three days shows where the limit lies. The last pass leaves a
    // book with tips open for the checks after the loop.
    SettingManager::Instance()->settingData.InstallTime = toText(Date::localNow() - since);
    open();
    EXPECT_EQ(book->tipView->active(), tips);
  }
  const std::string first = book->tip->text();
  // Tips don't turn until IsStart is set, and the wait before that doesn't count: the change comes
  // between 4 and 5.2 seconds afterwards.
  app->runFor(6);
  EXPECT_EQ(book->tip->text(), first);
  book->IsStart = true;
  app->runFor(4);
  EXPECT_EQ(book->tip->text(), first);
  app->runFor(1.2f);
  EXPECT_NE(book->tip->text(), first);
  click("Turn/Back");
  EXPECT_EQ(book->tip->text(), first);
  // Another step back from the first tip wraps around instead of stopping there.
  click("Turn/Back");
  EXPECT_NE(book->tip->text(), first);
}
