// The tutorials played by presses alone.
#include <map>
#include <set>

#include "app/game_master.h"
#include "core/base/file_in_output.h"
#include "core/tables/lang.h"
#include "core/ui/popup.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "data/records/record_data.h"
#include "engine/ui/button.h"
#include "engine/ui/painting.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "lobby/ui_view_manager.h"
#include "modes/war_island/summon/sub_view_summon.h"
#include "rewards/result/result_ui_manager.h"
#include "screen_test.h"
#include "server/account.h"
#include "server/contains.h"
#include "tour/tutorial_driver.h"
#include "tour/unreliable_network.h"
#include "tutorial/click_school_script.h"
#include "tutorial/lessons/lesson_progress.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using SELECT = TutorialScript::SELECT;
using SORT = TutorialScript::SORT;

namespace {

// The line-up that results when the left hero is taken at each of the five choices, in their
// order.
const std::vector<int> leftHeroes{3, 2, 1, 5, 7};
// Ids of steps as getTutorialID returns them. The choices follow each other from firstChoice on,
// so firstChoice + 1 is the second one.
constexpr int firstChoice = 104, battleStep = 111, resultStep = 112, upgradeStep = 116, rewardStep = 3105,
              equipStep = 3302;

// The control that a player would press for the same effect.
const std::map<SELECT, std::string> controls{
    {SELECT::HERO, "Menu/Heroes"},
    {SELECT::BOOK, "Menu/Book"},
    {SELECT::MOD, "Menu/Mods"},
    {SELECT::MISSION, "Menu/Missions"},
    {SELECT::ITEM, "Menu/Items"},
    {SELECT::LEAGUE, "Against others/League"},
    {SELECT::WORLD, "Battles/World"},
    {SELECT::WARISLAND, "Against others/WarIsland"},
    {SELECT::RELAY_STATION, "Others/Shop"},
    {SELECT::RESEARCH, "Menu/Research"},
    {SELECT::GOALS, "ClickSchoolButton"},
    {SELECT::SMART_GOGGLE, "RecordCard"},
    {SELECT::SMART_GOGGLE_CLOSE, "Close"},
    {SELECT::SPLIT_COMBINE_OPEN, "ToChipsButton"},
    {SELECT::SPLIT_COMBINE_CLOSE, "CloseCombination"},
    {SELECT::VR_CLASS, "vr_button"},
    {SELECT::STAMP_SUPERPASS_EFFECT, "EtcButtons/Stamp"},
    {SELECT::WORLD_MAIN_STAGE, "Stages/Stage1"},
    {SELECT::WORLD_NORMAL_BATTLE, "BattleButton"},
    {SELECT::BATTLE_RESULT_MAIN, "homeButton"},
    {SELECT::WORLD_MAIN_LINEUP, "LineupButton"},
    {SELECT::WORLD_MAIN_LINEUP_FORMATION, "FormationButton"},
    {SELECT::WORLD_MAIN_LINEUP_CHAIN_ATTACK, "ChainAttack"},
    {SELECT::WORLD_MAIN_LINEUP_WORLD_1_DROP_ITEM_POPUP_OPEN, "DropItemButton"},
    {SELECT::WORLD_MAIN_LINEUP_DR_SPARK_WEEKLY_MISSION, "People/Spark"},
    {SELECT::WORLD_MAIN_EXPLORATION_HISTORY, "Explorations/History"},
    {SELECT::WARISLAND_DEFENCE, "ToDefence"},
    {SELECT::HERO_UPGRADE, "MenusPanel/Upgrade"},
    {SELECT::FIRST_MOD_SELECT, "ModSlot0"},
    {SELECT::HERO_ABILITY, "AbilityButton"},
    {SELECT::HERO_SKILL, "SkillButton"},
    {SELECT::HERO_WORK, "ContentsButton"},
    {SELECT::UPGRADE_SELECT_RANK, "RankUp"},
    {SELECT::UPGRADE_SELECT_UPGRADE, "UpgradePanel/Apply"},
    {SELECT::HERO_SPRAY, "MenusPanel/Spray"},
    {SELECT::HERO_SPRAY_CANCLE, "SprayPanel/Cancel"},
    {SELECT::HERO_SKIN, "MenusPanel/Skin"},
    {SELECT::RELAY_STATION_DROP_POPUP, "DropInfo"},
    {SELECT::RESEARCH_TAB, "EtcTab"},
    {SELECT::RESEARCH_HERO, "HeroTab"},
    {SELECT::RESEARCH_BANNER, "BannerTab"},
    {SELECT::RESEARCH_INFO, "InfoButton"},
    {SELECT::CLICK_SCHOOL_LEARNING, "mainMenu/Learning"},
    {SELECT::CLICK_SCHOOL_FIRST, "subMenuParent/Lesson1"},
    {SELECT::CLICK_SCHOOL_END, "studyButton"},
    {SELECT::ITEM_SPLIT_COMBINE, "HeroCombination"},
    {SELECT::ITEM_FIRST, "Tile 0"},
    {SELECT::ITEM_ROUTE, "PathButton"},
    {SELECT::ITEM_HERO, "HeroButton"},
    {SELECT::BOOK_MYTH_FIRST_HERO, "MythlogyContent/thessa"},
    {SELECT::BOOK_MYTH_FIRST_HERO_COMMENT_INFO, "CommentInfoButton"},
};

// Whether the step presses the control that it highlights.
bool pressesLight(const TutorialScript& step) {
  // A lit step with NO_EVENT presses nothing, and MOD_EQUIP is left out of the comparison. The
  // others need an entry in controls, whose at() throws for an absent one.
  return step.IsAlhaPanel() && step.select != SELECT::NO_EVENT && step.select != SELECT::MOD_EQUIP;
}

// The places of different elements are compared with each other, so each area goes through
// boundsOf first.
Rect placeOf(const GameObject& element) { return boundsOf(*element, element->rectangle()->area()); }

// Returns the share of the element that is in the area.
float shareIn(Rect area, const GameObject& element) {
  // An element of 100 by 50 of which 100 by 45 lies in the area gives 4500 / 5000 = 0.9. The
  // element must not be empty, as its own size is the divisor.
  const Rect whole = placeOf(element), part = intersection(whole, area);
  return part.width * part.height / (whole.width * whole.height);
}

TutorialManager& tutorial() { return *TutorialManager::Instance(); }

// Plays the tutorials against a server whose account outlasts the app. A test calls startGame
// first, which logs in and waits for the interface; then followUntil leads to a certain step, or
// act performs a single action.
struct TutorialFlowTest : ScreenTest {
  // Starts the program again. Only the server's data and the device's files persist.
  void startGame(const Preparation& preparation = {}, int width = 1280) {
    // The old app has to be gone before its content is replaced, and the new content has to be in
    // place before the next app is made.
    app.reset();
    auto assets = std::make_unique<TestContent>();
    // assetManager owns the content; the fixture keeps a plain pointer, which has to be renewed
    // with each start.
    content = assets.get();
    Resources::assetManager = std::move(assets);
    app = std::make_unique<App>(AppOptions{.width = width});
    addContentFolders();
    UIDataManager::Instance()->Init();
    // The name is the same each time, so a start without preparation goes on with the account as
    // it was left.
    logIn("Rowan", preparation);
    GameMaster::Instance()->SceneToUIFlow();
    ASSERT_TRUE(app->runUntil([] { return findShown("UI") && GameMaster::Instance()->isLoadingComplete; }));
  }
  // Stops when the step is there but not yet completed. If the tutorial ends earlier, the loop
  // ends too, and the assertion reports it.
  void followUntil(int step) {
    while (awaitStep(*app) && tutorial().getTutorialID() != step) completeStep(*app);
    ASSERT_EQ(tutorial().getTutorialID(), step);
  }
  // Performs an action as a step of a tutorial does. For this, it temporarily changes a guide that has one step.
  void act(SELECT action) {
    // The table's rows are const for the game, and this one is shared with it. The const is cast
    // away so that the guide can be lent another action.
    const auto step = std::const_pointer_cast<TutorialScript>(TutorialScript::GET(12));
    const SELECT own = std::exchange(step->select, action);
    // Requests are throttled by the clock, so without this an action soon after another could be
    // held back.
    HttpAgent::TIME_CHECK_CLEAR();
    tutorial().goTutorialIndex(step->tutorial_Id);
    awaitStep(*app);
    go("FocusArea", 2);
    // Put back only after the press and the 2 seconds in which the action is carried out. Without
    // this the table would keep the borrowed action.
    step->select = own;
  }
  void closePopups() {
    wait(4);
    // One at a time with a second in between, as another popup may open when the one before has
    // gone.
    for (int i = 0; i < 8; ++i) PopupManager::Instance()->ClosePopup(), wait(1);
  }
};

// Parameters: the screen's width, and the number of completed stages.
struct HighlightTest : TutorialFlowTest, testing::WithParamInterface<std::pair<int, int>> {
  // Plays the running tutorial to its end and looks at each step on the way. Where a step lights
  // something, the speaker and the skip button must not cover it. Where it also presses a control,
  // the light has to lie on that control rather than on its neighbours, and a touch elsewhere must
  // do nothing.
  void follow() {
    followTutorial(*app, [this](int id) {
      const TableRow<TutorialScript> step = TutorialScript::GET(id);
      if (!step->IsAlhaPanel()) return;
      SCOPED_TRACE(id);
      // light_range chooses between the two kinds of light: 0 stands for the rectangular one. The
      // hand further down is chosen in the same way.
      const Rect lit = placeOf(findShown(step->light_range != 0 ? "AlphaPanel" : "AlphaRectPanel"));
      for (const std::string cover : {"TalkEvent/Stand", "Stand/Char_left", "Stand/Char_right", "SkipButtion"})
        if (const GameObject shown = findShown(cover)) EXPECT_EQ(shareIn(lit, shown), 0) << cover;
      if (!pressesLight(*step)) return;

      const GameObject control = findShown(controls.at(step->select));
      ASSERT_TRUE(control);
      // The light needn't fit exactly: it may miss almost a tenth of the control and touch almost
      // a fifth of a neighbouring button.
      EXPECT_GT(shareIn(lit, control), 0.9f);
      for (const auto& neighbour : control->parent()->children())
        if (neighbour.get() != control.get() && neighbour->active() && neighbour->get<Button>())
          EXPECT_LT(shareIn(lit, neighbour.get()), 0.2f) << neighbour->name;
      const GameObject hand = findShown(step->light_range != 0 ? "ClickPointEffect/Hand" : "ClickRectEffect/Hand");
      EXPECT_LE(placeOf(hand).right(), placeOf(findShown("DarkPanel")).right());
      // Each press returns its complaint, or nothing when it worked. Joined, they are empty only
      // if both went through, so one refusal is enough here.
      EXPECT_NE(press("Plug") + press("BackButton"), "");
      EXPECT_FALSE(isShown("FocusArea")) << "a touch elsewhere does nothing";
      // A failed ASSERT above returns from the callback, so a step whose control wasn't found
      // doesn't count as seen.
      seen.insert(id);
    });
  }
  // Gathers the checked steps over several calls of follow, so that the test can compare them with
  // the whole table at the end.
  std::set<int> seen;
};

}  // namespace

TEST_F(TutorialFlowTest, FirstTutorialContinuesAfterRestart) {
  startGame(prepared::newcomer());
  std::set<int> leftAt;
  while (awaitStep(*app)) {
    const TableRow<TutorialScript> step = TutorialScript::GET(tutorial().getTutorialID());
    // insert reports false for an id that is there already. So a step is left by a restart when it
    // is met first, and completed when it is met again.
    if (!leftAt.insert(step->tutorial_Id).second) {
      completeStep(*app);
      continue;
    }
    // The server has to know the progress before the app is destroyed, or the new start could
    // resume at an earlier step.
    awaitReplies();
    startGame();
    EXPECT_EQ(tutorial().getTutorialID(), step->replay_Id != 0 ? step->replay_Id : step->tutorial_Id);
  }
  awaitReplies();
  EXPECT_TRUE(isShown("EventPopup")) << "the login's popups follow";
  // The set is sorted, so its last element is the greatest id at which the game was left.
  EXPECT_EQ(*leftAt.rbegin(), TutorialScript::LAST_TUTORIAL_ID() - 1);
  EXPECT_EQ(stored().l_world, leftHeroes);
  EXPECT_TRUE(contains(stored().research_list, 502)) << "the goal that would give Thessa";
  EXPECT_GT(storedAccount().superPassEnd, Date::utcNow());
  EXPECT_EQ(mail().size(), 2u) << "the day's gift, and again for the pass";

  startGame();
  EXPECT_FALSE(tutorial().isPlayTutorial());
  EXPECT_EQ(stored().hero_info.size(), leftHeroes.size());
}

TEST_F(TutorialFlowTest, HeroChoiceCanChangeUntilConfirmed) {
  startGame(prepared::newcomer());
  followUntil(firstChoice);
  // No hero has been chosen yet, so the press has to be refused.
  EXPECT_NE(press("OkButton"), "");
  go("LeftHeroImage");
  // The second pick replaces the first: 6 is the right hero of this pair, while the left one would
  // have given 3.
  go("RightHeroImage");
  go("OkButton");
  followUntil(109);
  EXPECT_EQ(stored().l_world.front(), 6);
  EXPECT_EQ(LineupManager::Instance()->GetLineup(LineupManager::WORLD, 0)->ID(), 6);
  EXPECT_FALSE(LineupManager::Instance()->GetLineup(LineupManager::PLUG, 0));

  go("SkipButtion");
  std::vector<int> rest;
  followTutorial(*app, [&](int step) { rest.push_back(step); });
  // The skip leads from step 109 straight to 119, so just these two are left to complete.
  EXPECT_EQ(rest, (std::vector{119, 120}));
  EXPECT_TRUE(tutorial().IsFirstLoginTutorialEnd());
}

TEST_F(TutorialFlowTest, HeroChoiceOpensOnSlowConnection) {
  startGame(prepared::newcomer());
  followUntil(firstChoice - 1);
  // Slowed only now, just before the first choice. The next two steps have to open in spite of it,
  // and neither may be passed over.
  const SlowNetwork line(2);
  for (int choice : {firstChoice, firstChoice + 1}) {
    completeStep(*app);
    awaitStep(*app);
    EXPECT_EQ(tutorial().getTutorialID(), choice);
  }
}

TEST_F(TutorialFlowTest, PressDuringSkipRequestIsIgnored) {
  startGame(prepared::newcomer());
  followUntil(109);
  const SlowNetwork line(6.5);
  ASSERT_EQ(press("SkipButtion"), "");
  app->runFor(6);
  // After 6 of the 6.5 seconds the skip request is still open. If this press carried step 109 on,
  // other steps than 119 and 120 would follow.
  EXPECT_EQ(press("ClickPoint"), "");
  awaitReplies();
  std::vector<int> rest;
  followTutorial(*app, [&](int step) { rest.push_back(step); });
  EXPECT_EQ(rest, (std::vector{119, 120}));
}

TEST_F(TutorialFlowTest, LateBattleIsRequestedOnce) {
  startGame(prepared::newcomer());
  followUntil(battleStep);
  int requests = 0;
  // Counts the requests for a battle and holds each reply back until 8 seconds after its request;
  // due is fixed at the moment of the request.
  http::setNetworkFaults([&requests](const std::string& address) {
    requests += address.ends_with("/StageStart");
    return http::NetworkFault{.isDue = [due = gameClock().realTime + 8] { return gameClock().realTime >= due; }};
  });
  // The presses come at 0 and 6 seconds, both before the reply is due at 8. The last wait ends at
  // 9, when it has come.
  for (const auto& [place, wait] : {std::pair{"ClickPoint", 6.f}, {"FocusArea", 3.f}}) {
    EXPECT_EQ(press(place), "");
    app->runFor(wait);
  }
  // The callback refers to the local counter, so it has to be removed before the test ends. The
  // rest of the tutorial also runs without the delay.
  http::setNetworkFaults({});
  EXPECT_EQ(requests, 1);
  followTutorial(*app);
  EXPECT_TRUE(tutorial().IsFirstLoginTutorialEnd());
}

TEST_F(TutorialFlowTest, RefusedBattleCanBeRetriedOrSkipped) {
  for (const char* way : {"ClickPoint", "SkipButtion"}) {
    startGame(prepared::newcomer());
    followUntil(battleStep);
    // The line-up is emptied on the server alone, so the client asks for the battle and is
    // refused.
    prepareAccount("Rowan", prepared::lineup({}));
    go("ClickPoint", 3);
    go("OkButton", 3);
    // With the line-up back, the retry can succeed. The other way out is to skip, and after either
    // no tutorial may remain active.
    prepareAccount("Rowan", prepared::lineup(leftHeroes));
    HttpAgent::TIME_CHECK_CLEAR();  // its intervals use the wall clock
    go(way);
    followTutorial(*app);
    EXPECT_TRUE(tutorial().IsFirstLoginTutorialEnd());
    EXPECT_EQ(TutorialManager::getActiveTutorialID(), 0) << way;
  }
}

TEST_F(TutorialFlowTest, RightHeroesWinAndRefusedUpgradeContinues) {
  startGame(prepared::newcomer());
  followUntil(firstChoice);
  for (std::size_t choice = 0; choice < leftHeroes.size(); ++choice) {
    go("RightHeroImage");
    go("OkButton");
    // Confirming leads to the next choice, which has to be there before the loop presses again.
    awaitStep(*app);
  }
  EXPECT_EQ(stored().l_world, (std::vector{6, 8, 10, 16, 9}));
  followUntil(resultStep);
  EXPECT_TRUE(findFirst<ResultUIManager>()->resultWinEffect->active());

  followUntil(upgradeStep);
  // Taken away on the server alone: the client still offers the upgrade, and the server refuses
  // it.
  prepareAccount("Rowan", [](Account& account) { account.gold = account.chip = 0; });
  go("ClickPoint", 3);
  go("OkButton");
  followTutorial(*app);
  EXPECT_TRUE(tutorial().IsFirstLoginTutorialEnd());
  closePopups();
  EXPECT_NE(press("mainMenu/Victory"), "") << "the basics come first";
  go("mainMenu/Learning");
}

TEST_F(TutorialFlowTest, LostConnectionRestartsAtSameStep) {
  startGame(prepared::newcomer());
  for (const int step : {101, firstChoice, 109}) {
    followUntil(step);
    awaitReplies();
    stopServer();
    // At a choice OkButton works only when a hero is chosen, so one is picked before the
    // connection is needed.
    if (step == firstChoice) go("LeftHeroImage");
    go(step == firstChoice ? "OkButton" : "ClickPoint");
    const Ref<PopupMessage> box = findFirst<PopupMessage>();
    ASSERT_TRUE(box);
    EXPECT_EQ(box->Desc->text(), Lang::ERROR_MSG(6));
    // Pressed as an object, not by its name, because the hero choice has an OkButton as well.
    EXPECT_EQ(press(box->OkButton->object()), "");
    wait(0.3f);
    EXPECT_FALSE(isShown("TutorialCanvas"));
    startServer();
    startGame();
    EXPECT_EQ(tutorial().getTutorialID(), step);
  }
  // The address is cut before its "//", so the scheme isn't compared with the log.
  expectInLog(server->address().substr(server->address().find("//")));
}

TEST_F(TutorialFlowTest, UnusedActionsStartAndLeaveLeagueBattle) {
  startGame(prepared::rich() + prepared::stagesCompleted(15));
  closePopups();
  act(SELECT::LEAGUE);
  act(SELECT::LEAGUE_BATTLE_START_GOLD_OK);
  EXPECT_TRUE(tutorial().isPause);
  // The battle is fought to its end, hence the long limit. The pause has to end by itself too, as
  // the tutorial must be over by then.
  ASSERT_TRUE(app->runUntil([] { return findShown("exitButton") && !tutorial().isPlayTutorial(); }, 400));
  wait(5);
  act(SELECT::BATTLE_RESULT_EXIT);
  ASSERT_TRUE(app->runUntil([] { return UIViewManager::Instance() && !tutorial().isPlayTutorial(); }));
  // Leaving the result has to lead back to the league and not to the lobby.
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::league);
}

TEST_F(TutorialFlowTest, UnusedActionsPressTheirControls) {
  // Lesson 1 counts as done, since the Victory group stays closed before the basics.
  startGame(prepared::rich() + prepared::stagesCompleted(15) + [](Account& account) { account.school_list = {1}; });
  closePopups();
  const auto home = [&] {
    UIViewManager::Instance()->GoMain();
    wait(2);
  };

  go("ClickSchoolButton");
  go("mainMenu/Victory");
  go("Lesson101");
  act(SELECT::CLICK_SCHOOL_START);
  EXPECT_TRUE(contains(stored().school_list, 101));
  closePopups();

  act(SELECT::WARISLAND);
  act(SELECT::WARISLAND_SUMMON);
  EXPECT_TRUE(findFirst<SubViewSummon>());
  home();
  act(SELECT::WARISLAND);
  act(SELECT::WARISLAND_CONQUEST);
  EXPECT_FALSE(tutorial().isPlayTutorial()) << "the guide for those without a clan doesn't take the step's place";
  home();

  act(SELECT::HERO);
  act(SELECT::HERO_CONTENTS_PANEL);
  act(SELECT::HERO_UPGRADE);
  // Summed over all heroes, so the test needn't know which one the actions have opened. A sum
  // greater by 1 means that a single level was gained.
  const auto techs = [&] {
    int sum = 0;
    for (const auto& hero : HeroData::GET_HERO_DATAS()) sum += hero->Tech;
    return sum;
  };
  const int techsBefore = techs();
  act(SELECT::UPGRADE_SELECT_TECH);
  act(SELECT::UPGRADE_SELECT_UPGRADE);
  EXPECT_EQ(techs(), techsBefore + 1);
  home();

  act(SELECT::RESEARCH);
  act(SELECT::RESEARCH_TAB);
  act(SELECT::RESEARCH_INFO);
  EXPECT_TRUE(isShown("Goal1/ResearchButton"));
  act(SELECT::BACK);
  EXPECT_TRUE(UIViewManager::Instance()->IsMain());

  act(SELECT::WORLD);
  act(SELECT::WORLD_MAIN_STAGE);
  // As JSON the whole stage is compared at once: the upgrade has to change it, and the downgrade
  // has to restore it in every field.
  const std::string stageBefore = toJson(PlayerState(stored()).stage(1));
  act(SELECT::WORLD_MAIN_LINEUP_WORLD_1_UPGRADE);
  EXPECT_NE(toJson(PlayerState(stored()).stage(1)), stageBefore);
  act(SELECT::WORLD_MAIN_LINEUP_WORLD_1_DOWNGRADE);
  EXPECT_EQ(toJson(PlayerState(stored()).stage(1)), stageBefore);
  home();

  act(SELECT::RESEARCH);
  act(SELECT::RESEARCH_TAB);
  act(SELECT::RESEARCH_START);
  EXPECT_TRUE(contains(stored().research_list, 1));
}

TEST_P(HighlightTest, LightCoversPressedControl) {
  const auto [width, stages] = GetParam();
  startGame(prepared::newcomer(), width);
  follow();
  awaitReplies();
  const auto hasTheFirstPrize = [](Account& account) { account.stage(1).stage_reward = true; };
  startGame(prepared::tutorialsDone() + prepared::stagesCompleted(stages) + prepared::stocked(1) + hasTheFirstPrize,
            width);
  closePopups();
  // Leaves the list of heroes scrolled to its far end, so a tutorial that leads there has to bring
  // its control into the light by itself.
  UIViewManager::Instance()->PushView(View::research, "HERO");
  wait();
  findShown("HeroList/Viewport")->get<ScrollView>()->setHorizontal(1);  // as a player may have left it
  back(2);
  for (const auto& lesson : ClickSchoolScript::GET_LIST(LessonGroup::LEARNING)) {
    // Noted before the tutorial runs. The guide of a closed lesson can be played as well, but only
    // an open one may be entered in school_list.
    const bool wasOpen = lesson->IsOpen();
    tutorial().goGuideTutorialSort(lesson->tutorialSort, {});
    follow();
    closePopups();
    EXPECT_EQ(contains(stored().school_list, lesson->id), wasOpen) << lesson->id;
  }
  go("Battles/World", 2);
  EXPECT_FALSE(isShown("StageInfo")) << "the lessons' story isn't the player's choice";
  back(2);
  // Started directly, so that its steps are in seen before the comparison with the table.
  tutorial().goTutorialIndex(int(SORT::FIRST_JOE2));
  follow();
  // A step that presses a lit control but wasn't reached by the tutorials above fails here, as
  // does one that is added to the table later without a way to it.
  for (const auto& step : TutorialScript::GET_LIST())
    if (pressesLight(*step)) EXPECT_TRUE(seen.contains(step->tutorial_Id)) << step->tutorial_Id;
}
// Two fixed pairs, not each width with each number of stages.
INSTANTIATE_TEST_SUITE_P(Players, HighlightTest, testing::Values(std::pair(1280, 15), std::pair(1560, 4)));

TEST_F(TutorialFlowTest, FirstLessonPaysAndCommentsOnce) {
  startGame();
  closePopups();
  go("ClickSchoolButton");
  act(SELECT::HERO);
  act(SELECT::BACK);
  EXPECT_NE(press("mainMenu/Victory"), "") << "it is closed again after a tutorial that has led home";
  go("mainMenu/Learning");
  followTutorial(*app);
  const int gold = stored().gold;
  for (const bool isFirstTime : {true, false}) {
    go("Lesson1", 3);
    EXPECT_EQ(isShown("ClickSchoolPopup/talkEvent"), isFirstTime);
    go("studyButton");
    followTutorial(*app);
    wait(3);
    // The same sum is expected in both rounds, so the lesson pays 1500 the first time and nothing
    // the second time.
    EXPECT_EQ(stored().gold, gold + 1500);
    EXPECT_EQ(isShown("ClickSchoolPopup"), isFirstTime) << "with the closing remark";
    // The first time, the key closes the remark. The second time no popup is open, and the key
    // must not open one.
    input().feedKeyDown(Key::Space);
    input().feedKeyUp(Key::Space);
    wait(1.2f);
    EXPECT_FALSE(isShown("ClickSchoolPopup"));
    startGame();
    closePopups();
    go("ClickSchoolButton");
    go("mainMenu/Learning");
    // Brings Lesson1 back into reach for the next round.
    ASSERT_EQ(drag("subMenu/Lessons", {0, 900}), "");
    wait(2);
  }
}

TEST_F(TutorialFlowTest, ModLessonEndsWithModInSlot) {
  startGame(prepared::stocked(1) + [](Account& account) { account.school_list = {firstLesson, 20}; });
  closePopups();
  go("ClickSchoolButton");
  for (const bool isSlotEmpty : {true, false}) {
    go("mainMenu/Learning");
    if (!isSlotEmpty) ASSERT_EQ(drag("subMenu/Lessons", {0, 900}), "");
    go("Lesson21", 3);
    go("studyButton");
    std::vector<int> steps;
    followTutorial(*app, [&](int step) {
      steps.push_back(step);
      // While the mod is being put in, the way back has to be blocked.
      if (step == equipStep) EXPECT_NE(press("BackButton"), "");
    });
    // No mod is replaced for the sake of a lesson.
    EXPECT_EQ(steps,
              isSlotEmpty ? std::vector({33, 3301, equipStep, rewardStep}) : std::vector({33, 3301, rewardStep}));
    // One hero has a mod in this slot after either round: the first puts it there, and the second
    // leaves it alone.
    EXPECT_EQ(std::ranges::count_if(stored().hero_info, [](const HeroInfo& hero) { return hero.m0 != 0; }), 1);
    EXPECT_TRUE(contains(stored().school_list, 21));
    closePopups();
    go("ToGroups");
  }
}

TEST_F(TutorialFlowTest, LessonShowsProgressAndSurvivesRefusal) {
  startGame(prepared::stagesCompleted(1) + [](Account& account) { account.school_list = {1}; });
  // The text breaks off after the comma and is no valid JSON. The game has to log that and go on
  // as if lesson 101 hadn't been started, so its opening talk still appears.
  FileInOutput::writeStringToFile("{\"startList\":[101,", format("ClickSchool{0}.json", RecordData::getUserCode()));
  closePopups();
  // Lesson 101 has no progress to show. Lesson 202 counts to 5 and has none yet, so its text ends
  // with a red 0 and "/5)".
  EXPECT_EQ(progressText(*ClickSchoolScript::GET(101)), "");
  EXPECT_TRUE(
      progressText(*ClickSchoolScript::GET(202)).ends_with(ZQColor::SetColorHtml(ZQColor::Color::RED, "0") + "/5)"));

  go("ClickSchoolButton");
  go("mainMenu/Victory");
  go("Lesson101", 3);
  EXPECT_TRUE(isShown("ClickSchoolPopup/talkEvent"));
  expectInLog("ClickSchool");
  // Only the server counts lesson 101 as done now, so it refuses what the client still offers, and
  // a box has to say so.
  prepareAccount("Rowan", [](Account& account) { account.school_list = {1, 101}; });
  go("studyButton", 3);
  EXPECT_NE(takeBoxText(), "");
  // With the entry gone the same button has to work: the refusal must leave neither the popup nor
  // the lesson blocked.
  prepareAccount("Rowan", [](Account& account) { account.school_list = {1}; });
  wait();
  go("studyButton");
  EXPECT_TRUE(UserRecord::Instance()->IsAlreadyRewardSchool(101));
}
