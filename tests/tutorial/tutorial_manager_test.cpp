/*
 * Plays tutorials in a running application with a logged-in account and checks what is shown, what
 * can be pressed and what is recorded. Each test first sets up the account through enter or
 * enterWithout, then starts a tutorial by step, by sort or from the queue. Steps are then read or
 * touched while the app runs its frames. Completion is compared with the server's copy only after
 * awaitReplies, because the client can be ahead of it.
 */
#include "tutorial/tutorial_manager.h"

#include "engine/draw/screen.h"
#include "engine/ui/press.h"
#include "lobby/ui_view_manager.h"
#include "online_test.h"
#include "tour/tutorial_driver.h"
#include "tour/unreliable_network.h"
#include "tutorial/talk_event.h"

using namespace engine;
using SORT = TutorialScript::SORT;

struct TutorialTest : OnlineTest {
  void enter(const std::function<void(PlayerState&)>& prepare = {}) {
    logIn("Rowan", prepare);
    ASSERT_TRUE(loadScene("UIFlow"));
    awaitReplies();
    app->runFor(0.5f);
  }
  // Makes the given sorts unseen by erasing them from the completed list; a sort that isn't listed
  // is left as it is. The pending steps replace the account's queue, so the default empties it.
  void enterWithout(const std::vector<SORT>& unseen, const std::vector<int>& pending = {}) {
    enter([&](PlayerState& account) {
      for (const SORT sort : unseen) std::erase(account.tutorial.complete_tutorial, sort);
      account.tutorial.play_tutorial = pending;
    });
  }
  static TutorialManager& tutorial() { return *TutorialManager::Instance(); }
  void touch() { ASSERT_EQ(press("FocusArea"), ""); }
  // Returns the steps that are shown to a player who reads all of them.
  std::vector<int> readOn() {
    std::vector<int> steps;
    followTutorial(*app, [&](int step) { steps.push_back(step); });
    // Callers compare with the stored account next, so the replies must have arrived by then.
    awaitReplies();
    return steps;
  }
  // Completion has two halves: the sort is recorded by client and server, and nothing is left
  // over, neither an active step nor a queued one on the server.
  bool isCompleteAtBothEnds(SORT sort) {
    return tutorial().isCompleteTutorialSort(sort) && stored().tutorial.isTutorialSort(sort) &&
           TutorialManager::getActiveTutorialID() == 0 && stored().tutorial.play_tutorial.empty();
  }
};

TEST_F(TutorialTest, GuideBlocksScreenAndNeedsNoServer) {
  enter();
  // With the server gone, any step that needed a reply would hang or raise a message box, which
  // the last check looks for.
  stopServer();
  ASSERT_EQ(press("Plug"), "");
  touch();  // before the first letter
  app->runFor(1.3f);
  EXPECT_NE(press("Menu/Mods"), "");
  const Ref<Text> line = findFirst<TalkEvent>()->ChatTxt;
  // The text ends with a closing quote, so its absence means that the line is still being typed.
  // The early touch therefore didn't complete it; the next one does, without leaving step 91.
  EXPECT_FALSE(line->text().ends_with('"'));
  touch();
  app->runFor(0.2f);
  EXPECT_TRUE(line->text().ends_with('"'));
  EXPECT_EQ(readOn(), std::vector{91});
  EXPECT_EQ(press("Menu/Mods"), "");
  EXPECT_EQ(takeBoxText(), "");
}

TEST_F(TutorialTest, TutorialsCanBeReadToTheEnd) {
  enter([](PlayerState& account) { account.stage(1).stage_now = 99, account.stage(1).stage_reward = true; });
  for (const TableRow<TutorialScript>& step : TutorialScript::GET_LIST()) {
    // Starts only at rows whose id equals the number of their sort. FIRST_LOGIN has tests of its
    // own below.
    if (step->tutorial_Id != int(step->sort) || step->sort == SORT::FIRST_LOGIN) continue;
    tutorial().goTutorialIndex(step->tutorial_Id);
    EXPECT_FALSE(readOn().empty()) << step->tutorial_Id;
  }
  EXPECT_EQ(log.all() + takeBoxText(), "");
}

TEST_F(TutorialTest, ClanTutorialRunsOnceAndIsRecorded) {
  enterWithout({SORT::FIRST_CLAN_VIEW});
  // Has to live until the end of the test: the checks before awaitReplies need a completion that
  // the server hasn't answered yet.
  const SlowNetwork line(3);
  ASSERT_EQ(press("Clan/Button"), "");
  followTutorial(*app, [](int step) { EXPECT_EQ(step, 10); });
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::clan_guest);
  // Asks for the same tutorial again while its completion is still under way; it must not start
  // twice.
  tutorial().CheckEventTutorial(SORT::FIRST_CLAN_VIEW);
  tutorial().goEventTutorial();
  EXPECT_FALSE(tutorial().isPlayTutorial()) << "before the reply";
  awaitReplies();
  EXPECT_TRUE(isCompleteAtBothEnds(SORT::FIRST_CLAN_VIEW));
}

TEST_F(TutorialTest, IslandOpensWhenTutorialPointsAtIt) {
  enterWithout({SORT::FIRST_JOE2}, {301});
  EXPECT_TRUE(findShown("WarislandButtonLock"));
  tutorial().goEventTutorial();
  // The lock has to be gone by the first step shown, not just after the last one.
  followTutorial(*app, [](int step) { EXPECT_FALSE(findShown("WarislandButtonLock")) << step; });
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::WarIsland);
  awaitReplies();
  ASSERT_EQ(press("BackButton"), "");
  app->runFor(1);
  EXPECT_FALSE(findShown("WarislandButtonLock"));
}

TEST_F(TutorialTest, LightFollowsButtonOnResize) {
  enterWithout({SORT::FIRST_JOE2}, {301});
  tutorial().goEventTutorial();
  ASSERT_TRUE(awaitStep(*app));
  // Button and light may both move on a resize, so only their offset counts: if both move by 40,
  // the change is 0. Up to 1 is tolerated.
  const auto distanceToButton = [] {
    return findShown("ClickRectEffect")->position() - findShown("WarIsland/Button")->position();
  };
  const Vec3 before = distanceToButton();
  screen().resize(1600, 720, false);
  app->frames(2);
  EXPECT_NEAR(length(distanceToButton() - before), 0, 1);
}

TEST_F(TutorialTest, OtherTutorialsWaitForFirstLogin) {
  enterWithout({SORT::FIRST_LOGIN, SORT::FIRST_DEFENCE_VIEW}, {120});
  // The queue starts with step 120. The first visit adds one entry and the second adds none, which
  // gives 2 and not 3.
  for (int visit = 0; visit < 2; ++visit) tutorial().CheckEventTutorial(SORT::FIRST_DEFENCE_VIEW);
  EXPECT_EQ(TutorialManager::tutorialInfo.play_tutorial.size(), 2u);
  tutorial().goEventTutorial();
  EXPECT_FALSE(tutorial().isPlayTutorial());

  // The queue won't start anything while FIRST_LOGIN is incomplete, but a direct start works. Once
  // step 120 has been read, the queue goes on with step 6.
  tutorial().goTutorialIndex(120);
  EXPECT_EQ(readOn(), std::vector{120});
  tutorial().goEventTutorial();
  EXPECT_EQ(readOn(), std::vector{6});
  EXPECT_TRUE(isCompleteAtBothEnds(SORT::FIRST_LOGIN));
}

TEST_F(TutorialTest, ClosingShowsHiddenPartsAgain) {
  enter();
  tutorial().goTutorialIndex(101);
  ASSERT_TRUE(awaitStep(*app));
  EXPECT_EQ(UserData::Instance()->GetSync(), "?");
  EXPECT_FALSE(findShown("TopPanel") || findShown("Menu/Mods"));
  tutorial().close(false);
  app->runFor(1);
  EXPECT_TRUE(findShown("TopPanel") && findShown("Menu/Mods") && !findShown("vr_button"));
}

TEST_F(TutorialTest, StepEffectIsVisibleButNotPressable) {
  enter();
  tutorial().goTutorialIndex(116);  // an upgrade, which plays an effect
  ASSERT_TRUE(awaitStep(*app));
  EXPECT_TRUE(findShown("DarkPanel") && findShown("TalkEvent"));
  ASSERT_EQ(press("ClickPoint"), "");
  // While the effect plays, the panel and the text are hidden, yet the menu still refuses the
  // press. The next step brings both back.
  app->runFor(0.8f);
  EXPECT_FALSE(findShown("DarkPanel") || findShown("TalkEvent"));
  EXPECT_NE(press("Menu/Mods"), "");
  ASSERT_TRUE(awaitStep(*app));
  EXPECT_TRUE(findShown("DarkPanel") && findShown("TalkEvent"));
}

TEST_F(TutorialTest, StepSurvivesReloadOfSameScene) {
  enter();
  tutorial().goGuideTutorialSort(SORT::GUIDE_PLUG_BUTTON, {});
  app->runFor(1.3f);
  tutorial().object().setActive(false);
  // Clearing this flag before the object is switched on again keeps the running step.
  // SceneLoadAfterLastStepCleansUp switches the object in the same way without this line, and its
  // tutorial ends.
  tutorial().IsReloadNeed = false;
  tutorial().object().setActive(true);
  app->runFor(4);
  EXPECT_TRUE(findFirst<TalkEvent>()->ChatTxt->text().ends_with('"'));
  EXPECT_EQ(readOn(), std::vector{91});
}

TEST_F(TutorialTest, FirstLoginLeftAtLastStepEnds) {
  enterWithout({SORT::FIRST_LOGIN}, {121});
  // Starting at step 121 shows nothing to read, but must still complete the tutorial and empty the
  // queue.
  tutorial().goTutorialIndex(121);
  EXPECT_EQ(readOn(), std::vector<int>{});
  EXPECT_TRUE(isCompleteAtBothEnds(SORT::FIRST_LOGIN));
}

TEST_F(TutorialTest, QueuedTutorialsSkipMissingOne) {
  enterWithout({SORT::FIRST_SUMMON_VIEW, SORT::CLICK_SCHOOL_LEARNING_CLEAR});
  // Number 14 sits between two tutorials that have steps. It is logged once and passed over, and
  // the one queued behind it still runs.
  for (const SORT sort : {SORT::CLICK_SCHOOL_LEARNING_CLEAR, SORT(14), SORT::FIRST_SUMMON_VIEW})
    tutorial().CheckEventTutorial(sort);
  tutorial().goEventTutorial();
  EXPECT_EQ(readOn(), (std::vector{7, 53}));
  EXPECT_EQ(log.count("no step 14"), 1);
  EXPECT_TRUE(isCompleteAtBothEnds(SORT::FIRST_SUMMON_VIEW));
  EXPECT_TRUE(isCompleteAtBothEnds(SORT::CLICK_SCHOOL_LEARNING_CLEAR));
}

TEST_F(TutorialTest, SkipClosesGuideAndKeepsRequiredSteps) {
  enterWithout({SORT::FIRST_JOE2}, {3});
  // An ASSERT inside a lambda leaves only the lambda, so the test itself goes on after a failed
  // press.
  const auto skip = [this] {
    app->runFor(1.5f);
    ASSERT_EQ(press("SkipButtion"), "");
  };
  tutorial().goTutorialIndex(3);
  skip();
  app->runFor(1.5f);
  EXPECT_NE(press("SkipButtion"), "");
  // Skipping step 3 doesn't finish FIRST_JOE2: step 301 still has to be read, and the skip button
  // can't be pressed there.
  EXPECT_EQ(readOn(), std::vector{301});
  EXPECT_TRUE(isCompleteAtBothEnds(SORT::FIRST_JOE2));

  tutorial().goGuideTutorialSort(SORT::GUIDE_CLICK_SCHOOL_ID_1, {});
  skip();
  tutorial().goGuideTutorialSort(SORT::GUIDE_PLUG_BUTTON, {});  // while the overlay is still closing
  EXPECT_EQ(readOn(), std::vector{91});
}

TEST_F(TutorialTest, SceneLoadAfterLastStepCleansUp) {
  enter();
  tutorial().goGuideTutorialSort(SORT::GUIDE_PLUG_BUTTON, {});
  app->runFor(1.3f);
  tutorial().object().setActive(false);
  tutorial().object().setActive(true);
  EXPECT_FALSE(tutorial().isPlayTutorial() || tutorial().isPlay || tutorial().isTextTyping);

  tutorial().isPause = true;
  // No step is running at this point, so going on must not start one, even with the pause flag
  // set.
  tutorial().goTutorialNext();
  EXPECT_FALSE(tutorial().isPlayTutorial() || tutorial().isPlay);
}
