/*
 * Runs stories on a stage and checks which texts appear, where the actors go and when the battle
 * may continue. Several tests write rows of their own into the story table and a small layout for
 * stage 2-2, then start the stage and let the story handler play the rows; others use shipped rows
 * or call the handler directly. Tables and layout have to be in place before the stage starts.
 * talksUntil() watches the text box while the game runs, so a test can compare the ids of the
 * shown rows, in order, with what it expects.
 */
#include "app/script_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/chain/chain_attack_result_ui.h"
#include "battle/chain/cinema_play.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/flow/stage_start_scene.h"
#include "battle/fx/game_time_manager.h"
#include "battle/fx/shadow_script.h"
#include "battle/hud/battle_hero_info.h"
#include "battle/hud/battle_manager.h"
#include "battle/hud/battle_slot.h"
#include "battle/hud/bubble_talk_handler.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "battle_test.h"
#include "data/player/user_data.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "tutorial/talk_event.h"

using namespace engine;
using SECTION_KIND = StageEventScript::SECTION_KIND;

namespace {

// A row of the story table, for stage 2, part 2, section 1.
struct StoryRow {
  int id = 900;  // 900: a new row without text; otherwise the id of a shipped row, whose text is shown
  SECTION_KIND when = SECTION_KIND::END;
  int kind = 3;  // DIRECTION_KIND::SCREEN
  int mark = 0;
  int direction = 0;
  float speed = 1;
  std::string cast = "101";
};

struct StoryTest : BattleTest {
  static EventSceneHandler& stories() { return *hub().stageEvent; }

  // Turns the rows into lines of the table. A new row gets the next free id from 9001 on and no
  // text, while a shipped id is kept together with its text: new, 101, new becomes 9001, 101,
  // 9002. The ids matter where a test expects a message that names a row.
  void writeStory(const std::vector<StoryRow>& rows) {
    std::string table;
    for (int id = 9000; const StoryRow& row : rows)
      table += format("{0},1,2,0,2,2,1,{1},{2},maren,0,0,0,0,0,0,{3},0,0,0,{4},0,0,0,{5},{6},{7},0\n",
                      row.id == 900 ? ++id : row.id, int(row.when), row.kind, row.id == 900 ? "0" : "desc1", row.mark,
                      row.direction, row.speed, row.cast);
    content->add("stage_event", table);
    // The table takes effect when the scripts are loaded, so changes to loaded rows and another
    // lineup have to come after writeStory().
    ScriptManager::LoadAllScripts();
    setLineup({1, 2, 5, 9, 10});
  }
  // Plays a story on a field without enemies.
  void tell(const std::vector<StoryRow>& rows) {
    writeStory(rows);
    // No enemies are listed, so no fight can disturb the story or end the stage while it plays.
    content->add("2-2", R"({ "S": { "SS": 1, "ES": 1 }, "BFPX": 7, "BFPZ": 7.5, "P": [] })");
    startStage(2, 2);
    stories().PlayEvent(0, SECTION_KIND::END);
  }
  bool playToItsEnd() {
    return playUntil([] { return !stories().IsEventPlaying(); }, 120);
  }

  // Returns the ids of the rows whose texts are shown until the condition is met.
  std::vector<int> talksUntil(const std::function<bool()>& condition) {
    // Holds each id once, in the order of first appearance, although the box is looked at again
    // and again while a text stands there.
    std::vector<int> told;
    EXPECT_TRUE(playUntil([&] {
      const Ref<TalkEvent> box = findFirst<TalkEvent>();
      std::string line = box ? box->ChatTxt->text() : "";
      // The box may break a text into lines, which the table's text doesn't have.
      std::erase(line, '\n');
      for (const auto& row : StageEventScript::GET_LIST()) {
        // The text has to begin at index 0 or 1 of the line. If it isn't there, find() returns
        // npos, which is far above 2, so the row doesn't count as shown.
        const bool shows = !row->descriptions.empty() && line.find(row->descriptions[0]) < 2;
        if (shows && std::ranges::count(told, row->ID) == 0) told.push_back(row->ID);
      }
      return condition();
    }));
    return told;
  }
};

TEST_F(StoryTest, OpeningDialogueDelaysHeroes) {
  loadStage(1, 1);
  const GameObject title = findFirst<StageStartScene>()->title;
  EXPECT_EQ(title->get<Text>()->text(), StageDataScript::GET(1)->Name);
  EXPECT_GT(title->get<CanvasGroup>()->alpha, 0.9f) << "it doesn't fade under the loading panel";
  ASSERT_TRUE(playUntil([] { return stories().IsEventPlaying(); }));
  // By the time the story starts the title must have faded, so that it doesn't cover the dialogue.
  EXPECT_NEAR(title->get<CanvasGroup>()->alpha, 0, 0.05f);
  app->runFor(0.5f);
  picture("story_opening");
  // The heroes are let go only when the dialogue is over, so its text must have been seen before
  // isStart becomes true.
  EXPECT_EQ(talksUntil([] { return controller().isStart; }), std::vector{101});
  app->runFor(1.1f);
  EXPECT_FALSE(findFirst<StageStartScene>() || findFirst<TalkEvent>());
}

TEST_F(StoryTest, TouchOnTextBoxCompletesLine) {
  startStage(2, 2);
  stories().Play(StageEventScript::GET(5000));
  const Ref<TalkEvent> box = findFirst<TalkEvent>();
  // Waits for the first letters, as a touch before them would find no line to complete.
  ASSERT_TRUE(playUntil([box] { return !box->ChatTxt->text().empty(); }, 5));
  input().feedPointerDown(canvasPixel({0, -300}));
  app->runFor(0.15f);
  EXPECT_FALSE(box->isTyping());
  // Released only after the check, so it is the press that completes the line. The extra frame
  // lets the release be processed before the test ends.
  input().feedPointerUp(input().pointer());
  app->frame();
}

TEST_F(StoryTest, DialogueClosesHeroInfoAndChainResult) {
  startStage(2, 2);
  BattleManager& screen = *hub().battleManager;
  screen.openHeroInfo(1);
  screen.ShowChainAttackResultUI(factory().HeroManager->heros[0], {}, {}, 100, 0, 0);
  // No frame runs between this call and the checks, so both panels must be closed by Play()
  // itself.
  stories().Play(StageEventScript::GET(5000));
  EXPECT_FALSE(screen.battleSlot[1]->battleHeroInfo->isActive);
  EXPECT_FALSE(screen.chainAttackResultUI->object().active());
}

TEST_F(StoryTest, PassedPartSkipsStory) {
  // The player is already at part 2, so the story of part 1 is taken as seen. The same stage shows
  // row 101 when it is new.
  UserData::Instance()->SetStageNow(1, 2);
  loadStage(1, 1);
  EXPECT_EQ(talksUntil([] { return controller().isStart; }), std::vector<int>());
}

TEST_F(StoryTest, BossDeathStoryPlaysBeforeVictory) {
  // The row for the end of the section stands first in the table but must be told last. The kind
  // of event decides when a row is played, not its place, hence the result 103, 201, 101.
  writeStory({{.id = 101, .when = SECTION_KIND::END, .kind = 1},
              {.id = 103, .when = SECTION_KIND::DIE_BOSS, .kind = 1},
              {.id = 201, .when = SECTION_KIND::DIE_BOSS, .kind = 1},
              {.when = SECTION_KIND::DIE_BOSS, .direction = 6}});
  content->add("2-2", R"({ "S": { "SS": 1, "ES": 1 }, "BFPX": 7, "BFPZ": 7.5, "P": [
    { "ID": 100, "S": 1, "PX": 14, "PZ": 7, "DD": 0, "RY": 270 } ] })");
  // Replaces the lineup that writeStory() has just set, so the order of the two calls matters.
  setLineup({1, 2, 5, 9, 10}, 60);
  startStage(2, 2);
  EXPECT_EQ(talksUntil([] { return hub().ResultWin->active(); }), (std::vector{103, 201, 101}));
  EXPECT_GT(findObject("101")->position().x, 8) << "it comes to where the boss fell";
}

TEST_F(StoryTest, BossDeathStoryPlaysWhileGuardsFight) {
  writeStory({{.id = 103, .when = SECTION_KIND::DIE_BOSS, .kind = 1}});
  content->add("2-2", R"({ "S": { "SS": 1, "ES": 1 }, "BFPX": 7, "BFPZ": 7.5, "P": [
    { "ID": 100, "S": 1, "PX": 14, "PZ": 7, "DD": 0, "RY": 270 }, { "ID": 101, "S": 1, "PX": 21, "PZ": 7, "DD": 0 } ] })");
  startStage(2, 2);
  // The heroes must not attack, or they could kill the guard as well and end the battle.
  StageAIHandler::pauseHeroAI();
  const auto kill = [](const GameObject& unit) {
    // The unit counts as its own attacker, so the kill needs no hero.
    StageAnimationHandler::sendCommandDoDamageEvent(unit, {.attacker = unit, .damage = 9999999, .secondary = true});
  };
  const GameObject boss = hub().unitController->findUnit(100), guard = hub().unitController->findUnit(101);
  ASSERT_TRUE(playUntil([&] { return StageAIHandler::of(boss)->isStart() && StageAIHandler::of(guard)->isStart(); }));
  kill(boss);
  EXPECT_EQ(talksUntil([] { return !stories().IsEventPlaying(); }), std::vector{103});
  // The guard is still alive, so the death of the boss starts its story without ending the battle.
  EXPECT_FALSE(controller().isOver);
}

TEST_F(StoryTest, StoryContinuesAfterEveryRowKind) {
  std::vector<StoryRow> rows{{.kind = 0},
                             {.kind = 1, .mark = 1},
                             {.kind = 1, .mark = 2},
                             {.direction = 1, .cast = "4711"},
                             {.direction = 4, .speed = 0}};
  // None of these rows has a text. Row 101, added last, is the only one that can be seen, and it
  // appears only if no row before it has stopped the story.
  for (const int direction : {0, 1, 102, 100, 101, 3, 6, 2, 8, 9, 99})
    rows.push_back({.direction = direction, .speed = 9});
  rows.push_back({.id = 101, .kind = 1});
  tell(rows);
  EXPECT_EQ(talksUntil([] { return controller().isEventEnd && !stories().IsEventPlaying(); }), std::vector{101});
  // The fourth row names an actor that doesn't exist, and as the fourth new row it has the id
  // 9004. It is reported and passed over.
  EXPECT_EQ(log.all(), "story row 9004 has no actor\n");
}

TEST_F(StoryTest, MarkEndsDialogue) {
  // The mark on the second row ends the dialogue before that row's own text, so neither 102 nor
  // 103 is shown.
  tell({{.id = 101, .kind = 1}, {.id = 102, .kind = 1, .mark = 2}, {.id = 103, .kind = 1}});
  EXPECT_EQ(talksUntil([] { return !stories().IsEventPlaying(); }), std::vector{101});
}

TEST_F(StoryTest, ActorsWalkInTwoFilesAndTalk) {
  // The first row brings two actors and the second one more, three in all, which both the view and
  // the count of bubbles have to confirm.
  tell({{.id = 401, .direction = 10, .speed = 2, .cast = "101;101"}, {.id = 402, .direction = 11, .speed = 2}});
  std::vector<Vec3> inView;
  ASSERT_TRUE(playUntil(
      [&inView] {
        inView.clear();
        stories().GetInCameraUnitPositions(inView);
        return inView.size() == 3 && inView[0].x > 12;
      },
      20));
  picture("story_walk");
  // Sorted by z and then by x, so the checks don't depend on the order in which the handler lists
  // the actors. The one at z = 6.5 comes first, then the two of the other file, 4 apart in x.
  std::ranges::sort(inView, {}, [](Vec3 place) { return std::pair(place.z, place.x); });
  EXPECT_EQ(inView[0].z, 6.5f);
  EXPECT_EQ(inView[1].z, 8.5f);
  EXPECT_NEAR(inView[2].x - inView[1].x, 4, 0.01);
  EXPECT_EQ(findAll<BubbleTalkHandler>().size(), 3u);

  ASSERT_TRUE(playUntil([] { return !findObject("101"); }, 30));
  app->frames(3);
  EXPECT_FALSE(stories().IsEventPlaying()) << "nobody walks through twice";
  stories().ClearHero();
  EXPECT_FALSE(hub().object().parent()->find("101"));
}

TEST_F(StoryTest, ActorComesToSectionEndAndReturns) {
  tell({{.direction = 8, .speed = 4}, {.direction = 9, .speed = 4}});
  float nearest = 100, last = 0;
  ASSERT_TRUE(playUntil(
      [&] {
        const GameObject actor = findObject("101");
        // A missing actor means two things. Before it has appeared, `nearest` is still 100 and the
        // wait goes on; afterwards it means that the actor has left.
        if (!actor) return nearest < 100;
        // Kept from frame to frame, so that after the actor is gone it tells where it was last
        // seen.
        last = actor->position().x;
        nearest = std::min(nearest, last);
        return false;
      },
      30));
  EXPECT_NEAR(nearest, 23, 0.5f);
  EXPECT_NEAR(last, 47, 0.5f);
}

TEST_F(StoryTest, ActorBehindHeroIsShownBeside) {
  tell({{.direction = 1}});
  const GameObject actor = findObject("101"), hero = factory().HeroManager->heros[0];
  // Puts the hero half a unit from the actor, so close that one would hide the other. Both have to
  // move aside, not just one of them.
  hero->setPosition(actor->position() - Vec3(0, 0, 0.5f));
  app->runFor(1);
  EXPECT_GT(length(actor->get<ShadowScript>()->aside()), 0.1f);
  EXPECT_GT(length(hero->get<ShadowScript>()->aside()), 0.1f);
}

TEST_F(StoryTest, DefenceStoryKeepsGivenOrder) {
  openField();
  // The ids are not in ascending order and must be played as given. The list ends at 4711, so 6005
  // behind it isn't shown.
  stories().PlayEvent({6006, 6002, 4711, 6005});
  EXPECT_EQ(talksUntil([] { return !stories().IsEventPlaying(); }), (std::vector{6006, 6002}));
}

TEST_F(StoryTest, StoryBubbleEndsByItself) {
  openField();
  // Cleared by hand so that the last check proves something: the end of the bubble has to set it
  // again.
  controller().isEventEnd = false;
  TalkEvent& box = *stories().object().getInChildren<TalkEvent>();
  const GameObject speaker = place(1, BLUE, {8, 0, 7}, NO_AI);
  // Without a speaker there is nobody to put a bubble over, so none may appear.
  box.MakeBubble("Mind the ink!", nullptr);
  EXPECT_TRUE(findAll<BubbleTalkHandler>().empty());
  box.MakeBubble("Mind the ink!", speaker);
  app->frames(3);
  const std::vector<Ref<BubbleTalkHandler>> bubbles = findAll<BubbleTalkHandler>();
  ASSERT_EQ(bubbles.size(), 1u);
  EXPECT_EQ(bubbles[0]->bubbleText->text(), "Mind the ink!");
  picture("story_bubble");
  EXPECT_FALSE(controller().isEventEnd);
  EXPECT_TRUE(playUntil([] { return findAll<BubbleTalkHandler>().empty(); }, 2.5f));
  EXPECT_TRUE(controller().isEventEnd);
}

TEST_F(StoryTest, PlayerNameReplacesYou) {
  EXPECT_EQ(EventSceneHandler::GetCharacterName(false, "#FFC838Lulu"), "#FFC838Lulu");
  // The name replaces "You" only if the first argument is true. A short colour tag in front is
  // also written out in full and closed after the name.
  EXPECT_EQ(EventSceneHandler::GetCharacterName(true, "You"), "Rowan");
  EXPECT_EQ(EventSceneHandler::GetCharacterName(true, "<#FFC838>You"), "<color=#FFC838>Rowan</color>");
}

TEST_F(StoryTest, GuestChainAttackInStory) {
  writeStory({{.direction = int(StageEventScript::SCREEN_DIRECTION::PLAY_CHAIN_ATTACK)}});
  // Turns the unit into a guest for this test. This has to follow writeStory(), which reloads the
  // scripts, and precede the start of the stage, which creates the unit.
  const_cast<StageUnitScript&>(*StageUnitScript::GET(6)).kind = Unit::KIND::NPC;
  content->add("2-2", R"({ "S": { "SS": 1, "ES": 1 }, "BFPX": 7, "BFPZ": 7.5, "P": [
    { "ID": 6, "S": 1, "PX": 9, "PZ": 4, "RY": 90 }, { "ID": 9001, "S": 1, "PX": 15, "PZ": 7.5, "DD": 0, "RY": 270 } ] })");
  startStage(2, 2);
  const GameObject guest = hub().unitController->GetLinkUnit(), boss = hub().unitController->findUnit(9001);
  const StageUnitStatus& victim = *boss->get<StageUnitStatus>();
  // The boss must already have lost HP before the story starts, so the damage of the chain attack
  // is measured later against a fresh value and not against full HP.
  ASSERT_TRUE(playUntil([&] { return victim.curHp < victim.GetBaseHP() && hub().gameTimeManager->GetTime() > 8; }));

  stories().PlayEvent(0, SECTION_KIND::END);
  ASSERT_TRUE(hub().chainAttackManager->isPlayingChainAttack);
  // The condition is never met, so the full 4.5 s pass and the picture shows the middle of the
  // attack.
  app->runUntil([] { return false; }, 4.5f);
  picture("story_chain");
  EXPECT_EQ(hub().chainAttackManager->cinemaPlay->GetActor(1), guest);
  const int health = victim.curHp;
  // The time scale returns to 1 when the slow motion is over. By then the boss must have less HP
  // than in the middle of the attack.
  ASSERT_TRUE(playUntil([] { return gameClock().timeScale == 1; }, 10));
  EXPECT_LT(victim.curHp, health);
  EXPECT_TRUE(playToItsEnd());
  EXPECT_TRUE(playUntil([] { return controller().isOver; }));
  EXPECT_EQ(log.all(), "");
}

}  // namespace
