#include <set>

#include "app/script_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/commands/command_manager.h"
#include "battle/commands/command_parameters.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/loading/map_setting_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/story/world_map_setting_manager.h"
#include "battle/story/world_stage_direction_manager.h"
#include "battle/terrain/environment_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "battle_test.h"
#include "core/ui/popup_message.h"
#include "data/player/hero_data.h"
#include "engine/base/format.h"
#include "engine/physics/collider.h"
#include "engine/ui/press.h"
#include "modes/campaign/world/world_setting_manager.h"

using namespace engine;

namespace {

struct BattleSetupTest : BattleTest {
  // Returns all units in the order of their creation.
  static Units placed() {
    Units units;
    for (const Ref<StageUnitStatus>& status : findObject("map")->getAllInChildren<StageUnitStatus>())
      units.push_back(status->object());
    return units;
  }
  static const HeroData& dataOf(const GameObject& unit) { return *unit->get<StageUnitStatus>()->herodata; }
  static int boxes() { return int(findAll<PopupMessage>().size()); }
};

}  // namespace

TEST_F(BattleSetupTest, StageIsSetUpFromItsMap) {
  setLineup({1, 0, 5});
  HeroData::GET(5)->ApplySpray(2);
  startStage(1, 3);
  picture("setup-start");

  const Units& heroes = factory().HeroManager->heros;
  ASSERT_EQ(heroes.size(), 5u);
  EXPECT_EQ(dataOf(heroes[1]).ID(), 5) << "the heroes close up";
  EXPECT_EQ(heroes[1]->getInChildren<Renderer>()->material().colors["_MaskColor"], dataOf(heroes[1]).GetSpray());
  EXPECT_FALSE(heroes[2]);
  EXPECT_TRUE(heroes[0]->activeInTree());
  EXPECT_TRUE(controller().IsInSectionRange(heroes[0]->position()));

  const MapSettingManager& setUp = *factory().SettingManager;
  EXPECT_EQ(setUp.stage.WC, setUp.stage.ES - setUp.stage.SS + 1);
  const Units units = placed();
  ASSERT_EQ(units.size(), 2 + setUp.save.P.size());
  for (std::size_t i = 0; i < units.size(); ++i)
    EXPECT_EQ(CommandManager::Instance()->getTarget(std::to_string(i)), units[i]);
  EXPECT_FALSE(hub().unitController->findUnit(9001)->active()) << "the next section waits out of sight";
  EXPECT_EQ(hub().enviromentmanager->GetEnvKind(), StageDataScript::NONE);
  EXPECT_EQ(log.all(), "");
}

TEST_F(BattleSetupTest, ChallengeRaisesRanksAndRepeatResets) {
  startStage(3, 2, {.isChallenge = true});
  picture("setup-rain");
  EXPECT_EQ(dataOf(placed().back()).Rank, StageUnitScript::CHALLENGE_RANK[2]);
  EXPECT_EQ(hub().enviromentmanager->GetEnvValue(*StageUnitScript::GET(1), StageDataScript::RAIN),
            StageDataScript::GET(3)->EnvValue[1]);
  EXPECT_EQ(hub().enviromentmanager->GetEnvValue(*StageUnitScript::GET(1), StageDataScript::SNOW), 1);
  EXPECT_EQ(hub().enviromentmanager->GetEnvValue(*StageUnitScript::GET(101), StageDataScript::RAIN), 1);

  startStage(3, 1);
  EXPECT_EQ(hub().enviromentmanager->GetEnvKind(), StageDataScript::NONE);
  EXPECT_EQ(placed().size(), 5 + factory().SettingManager->save.P.size());
  EXPECT_TRUE(findPath("stage_3/section_1")->active());
  EXPECT_FALSE(findPath("stage_3/section_4")->active());
  const int before = hub().gameTimeManager->GetRemainTime();
  app->runFor(2);
  EXPECT_NEAR(before - hub().gameTimeManager->GetRemainTime(), 2, 1);
  EXPECT_EQ(log.all(), "");
}

TEST_F(BattleSetupTest, InvalidUnitsAreLeftOut) {
  setLineup({1}, 10, 77);
  content->add("2-1", R"({ "S": { "SS": 1, "ES": 1 }, "BFPX": 7, "BFPZ": 7, "P": [
    { "ID": 101, "S": 0 }, { "ID": 101, "S": 3 }, { "ID": 55555, "S": 1 }, { "ID": 102, "S": 1, "PX": 15, "PZ": 7 } ] })");
  startStage(2, 1);
  ASSERT_EQ(placed().size(), 2u);
  EXPECT_EQ(CommandManager::Instance()->getTarget("1"), placed().back());
  EXPECT_EQ(log.count("no section"), 2);
  EXPECT_EQ(log.count("55555"), 1);
  EXPECT_EQ(log.count("no formation 77"), 1);
}

TEST_F(BattleSetupTest, InvalidMapEndsLoadingAtOnce) {
  master->SelectedStageID = 2;
  master->SelectedStageNow = 1;
  int refused = 0;
  for (const char* map : {R"({ "S": )", R"({ "S": { "SS": -1, "ES": 2147483647 } })"}) {
    content->add("2-1", map);
    master->LoadScene(GameMaster::STAGE);
    ASSERT_TRUE(playUntil([] { return boxes() == 1; }, 3)) << map;
    EXPECT_EQ(log.count("layout file"), ++refused);
    destroy(findFirst<PopupMessage>()->object());
  }
}

TEST_F(BattleSetupTest, ReplayWithoutTeamsEndsLoadingAtOnce) {
  master->SelectedStageID = 2;
  master->SelectedStageNow = 1;
  UIDataManager::Instance()->battleLog = "";
  master->LoadScene(GameMaster::STAGE, View::main, "", CommandManager::REPLAY);
  EXPECT_TRUE(playUntil([] { return boxes() == 1; }, 3));
  EXPECT_EQ(log.count("broke off"), 1);
}

TEST_F(BattleSetupTest, HelperFollowsToNextSection) {
  const_cast<StageUnitScript&>(*StageUnitScript::GET(12)).kind = Unit::KIND::NPC;
  content->add("2-1", R"({ "S": { "SS": 1, "ES": 2 }, "BFPX": 7, "BFPZ": 7, "P": [
    { "ID": 12, "S": 1, "PX": 4, "PZ": 11, "RY": 90 },
    { "ID": 9001, "S": 1, "PX": 15, "PZ": 7 }, { "ID": 9001, "S": 2, "PX": 39, "PZ": 7 } ] })");
  setLineup({1, 2, 5}, 20);
  startStage(2, 1);
  const GameObject helper = hub().unitController->GetLinkUnit();
  ASSERT_TRUE(helper);
  EXPECT_TRUE(helper->activeInTree());
  EXPECT_TRUE(playUntil([&] { return helper->position().x > 6; }, 10));
  picture("setup-helper");

  ASSERT_TRUE(playUntil([] { return controller().wave() == 1 && !controller().isPlayingSection; }, 120));
  EXPECT_TRUE(playUntil([&] { return controller().IsInSectionRange(helper->position()); }, 5));
  EXPECT_TRUE(playUntil([] { return controller().isOver; }, 120));
  EXPECT_FALSE(StageAIHandler::of(helper)->status->isDie());
  EXPECT_EQ(log.all(), "");
}

TEST_F(BattleSetupTest, FencedMonstersWaitForFence) {
  const_cast<StageUnitScript&>(*StageUnitScript::GET(9301)).bomb_timer = 5;
  content->add("2-1", R"({ "S": { "SS": 1, "ES": 1 }, "BFPX": 7, "BFPZ": 7, "P": [
    { "ID": 9301, "S": 1, "PX": 15, "PZ": 7, "DK": 4, "FN": 1 },
    { "ID": 101, "S": 1, "PX": 20, "PZ": 7, "RY": 270, "DK": 4, "FN": 1 } ] })");
  loadStage(2, 1);
  const GameObject fence = placed()[5], blot = placed()[6];
  EXPECT_TRUE(fence->activeInTree() && blot->activeInTree());

  ASSERT_TRUE(playUntil([&] { return StageAIHandler::of(fence)->status->isDie(); }, 30));
  EXPECT_FALSE(StageAIHandler::of(blot)->isStart());
  EXPECT_EQ(blot->position(), Vec3(20, 0, 7));
  EXPECT_TRUE(playUntil([&] { return StageAIHandler::of(blot)->isStart(); }, 1));
  EXPECT_TRUE(playUntil([] { return controller().isOver; }, 30));
  EXPECT_EQ(log.all(), "");
}

TEST_F(BattleSetupTest, UnitsWaitWhereEntranceBegins) {
  content->add("6-1",
               R"({ "S": { "SS": 1, "ES": 1, "WC": 2 }, "BFPX": 7, "BFPZ": 7, "IL": [{ "PX": 3, "PZ": 4 }], "P": [
    { "ID": 101, "S": 1, "WN": 3, "PX": 15, "PZ": 7, "RY": 270, "DK": 2, "DD": 6 },
    { "ID": 102, "S": 1, "WN": 3, "PX": 15, "PZ": 9, "RY": 270, "DK": 3, "DD": 5 },
    { "ID": 200, "S": 1, "WN": 3, "PX": 16, "PZ": 5, "RY": 270, "DK": 1, "DD": 5 },
    { "ID": 9301, "S": 1, "WN": 3, "PX": 9, "PZ": 2 },
    { "ID": 103, "S": 1, "WN": 3, "PX": 9, "PZ": 12, "DK": 6 } ] })");
  loadStage(6, 1);
  EXPECT_EQ(factory().SettingManager->stage.WC, 3) << "as many waves as the units name";

  struct {
    int id;
    Vec3 position;
    const char* tag;
    bool isShown, isBlue;
  } const cases[] = {{101, {15, 6, 7}, "mob", false, false},  {102, {20, 0, 9}, "mob", false, false},
                     {200, {16, 0, 5}, "boss", false, false}, {9301, {9, 0, 2}, "box", true, false},
                     {103, {9, 0, 12}, "mob", false, true},   {9370, {3, 0, 4}, "box", true, false}};
  const Units units = placed();
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.id);
    const auto unit = std::ranges::find(units, expected.id, [](const GameObject& u) { return dataOf(u).ID(); });
    ASSERT_NE(unit, units.end());
    EXPECT_LT(distance((*unit)->position(), expected.position), 0.01f);
    EXPECT_EQ((*unit)->tag, expected.tag);
    EXPECT_EQ((*unit)->active(), expected.isShown);
    EXPECT_EQ((*unit)->get<StageAIHandler>()->IsBlueTeam(), expected.isBlue);
  }
  EXPECT_EQ(dataOf(hub().unitController->boss).ID(), 200);
  EXPECT_EQ(log.count("never comes: its wave is 3, and the last is 2"), 5) << log.all();
}

TEST_F(BattleSetupTest, ReplayRestoresHeroes) {
  startStage(2, 1);
  CommandManager::Instance()->close();
  setLineup({3}, 40);
  loadStage(2, 1, {.mode = CommandManager::REPLAY});
  EXPECT_EQ(dataOf(factory().HeroManager->heros[0]).ID(), 1);
  EXPECT_EQ(dataOf(factory().HeroManager->heros[4]).Rank, 10);
}

TEST_F(BattleSetupTest, TeamsAreSentAsText) {
  const auto hero = std::make_shared<HeroData>(2, 12, 3);
  hero->ModID = {4, 0, 0, 0, 5};
  hero->Item = nullptr;
  const std::string text = MapSettingManager::GetHeroInfoToString(MapSettingManager::GetHeroInfos({nullptr, hero}));
  EXPECT_EQ(text, "2,0,0,12,3,0,0,4,0,0,0,5");

  const auto again = [](const CommandParameters& p) {
    return MapSettingManager::GetHeroInfoToString(MapSettingManager::GetStringToHeroInfo(p));
  };
  EXPECT_EQ(again({text + "," + text}), text + "," + text);
  EXPECT_EQ(again({2, 0, 0, 12, 3, 0, 0, 4, 0, 0, 0, 5}), text);
  EXPECT_EQ(again({""}), "");
  EXPECT_EQ(log.all(), "");
  for (const std::string& damaged : {text + ",1", "x" + text, text + "99999"}) EXPECT_EQ(again({damaged}), "");
  EXPECT_EQ(log.count("can't be read"), 3);
}

TEST_F(BattleSetupTest, FormationGridIsSlanted) {
  struct {
    int cell;
    bool isCorrected;
    Vec3 offset;
  } const cases[] = {
      {0, false, {-2, 0, -4}}, {4, false, {2, 0, -3.2f}}, {20, true, {-2.5f, 0, 0}}, {12, true, {0, 0, -2.1f}}};
  for (const auto& [cell, isCorrected, offset] : cases)
    EXPECT_TRUE(nearlyEqual(WorldSettingManager().GetHeroPosition(cell, true, isCorrected), offset)) << cell;
}

TEST_F(BattleSetupTest, StageMapsAreComplete) {
  const std::string header = ScriptManager::errorLog;
  for (const TableRow<StageDataScript>& stage : StageDataScript::GET_LIST()) {
    for (int n = 1; n <= stage->progressAt(StageDataScript::CHALLENGE_MAX); ++n) {
      const int level = stage->challengeAt(n);
      const std::string name =
          level > 0 ? format("{0}-challenge_{1}", stage->ID, level) : format("{0}-{1}", stage->ID, n);
      SCOPED_TRACE(name);
      ScriptManager::CheckMapFile(name);
      ASSERT_EQ(std::exchange(ScriptManager::errorLog, header), header);
      const Ref<TextAsset> file = Resources::Load<TextAsset>("map/" + name);
      const MapJsonManager::SaveFileClass map = MapJsonManager::GetSaveJsonToObject(file->text);
      const bool isWaves = stage->Kind == StageDataScript::SURVIVAL;
      std::set<int> peopled;
      for (const PlacementUnitData& unit : map.P) {
        EXPECT_EQ(int(unit.PX / StagePlayController::waveLength) + 1, map.S.SS + (isWaves ? 0 : unit.S - 1));
        peopled.insert(isWaves ? unit.WN : unit.S);
      }
      const int first = isWaves ? 0 : 1, last = isWaves ? map.S.WC - 1 : map.S.ES - map.S.SS + 1;
      const char* const part = isWaves ? "wave " : "section ";
      for (int i = first; i <= last; ++i) EXPECT_TRUE(peopled.erase(i)) << part << i << " is empty and would never end";
      for (const int late : peopled) ADD_FAILURE() << part << late << " never comes: the last is " << last;
      EXPECT_EQ(std::ranges::count(map.P, stage->BossName, &PlacementUnitData::ID), n >= stage->SubStageCount ? 1 : 0);
    }
  }
}

TEST_F(BattleSetupTest, SupplyBoxIsPlacedOnlyOnce) {
  openField();
  factory().SettingManager->save.SL = {{.PX = 10, .PZ = 4}};
  for (int i = 0; i < 2; ++i) {
    factory().SettingManager->CreateSupplyBox();
    app->runFor(1);
  }
  ASSERT_EQ(placed().size(), 1u);
  EXPECT_EQ(placed()[0]->position(), Vec3(10, 0, 4));
  EXPECT_EQ(log.all(), "");
}

TEST_F(BattleSetupTest, ExitQuestionOpensOnceAndNotBeforeResult) {
  startStage(2, 1);
  BattleManager& screen = *hub().battleManager;
  screen.ClickQuestionExitButton();
  screen.ClickQuestionExitButton();
  EXPECT_EQ(boxes(), 1);
  EXPECT_EQ(gameClock().timeScale, 1);
  app->runFor(0.5f);
  EXPECT_EQ(press("NoButton"), "");
  app->runFor(0.5f);

  screen.ClickQuestionExitButton();
  controller().SetGameEnd();
  app->runFor(0.5f);
  screen.ClickQuestionExitButton();
  EXPECT_EQ(boxes(), 0);
  controller().isOver = false;

  screen.ClickQuestionExitButton();
  app->runFor(0.5f);
  EXPECT_EQ(press("YesButton"), "");
  EXPECT_EQ(master->LoadedScene, GameMaster::UIFLOW);
}

TEST_F(BattleSetupTest, ExitQuestionClosesWithItsBattle) {
  startStage(2, 1);
  hub().battleManager->ClickQuestionExitButton();
  loadStage(2, 1);
  EXPECT_EQ(boxes(), 0);
}

TEST_F(BattleSetupTest, ArenaHasOwnWallAndForgetsOpponent) {
  LineupManager::Instance()->SetEnemyLineup(LineupManager::ENEMY::FRIENDLY, "Ada", {{.id = 1}}, 0, "0,0,0");
  load(GameMaster::FRIENDLY);
  app->runFor(2);
  picture("setup-arena");
  EXPECT_TRUE(hub().CheckWall(hub().leagueWall));
  EXPECT_FALSE(hub().worldWall->isEnabled());
  hub().SetWallEnable(false);
  EXPECT_FALSE(hub().leagueWall->isEnabled());
  EXPECT_FALSE(hub().worldMapSettingManager);
  EXPECT_EQ(hub().getHeroHPCanvasParent(false)->name, "HPGauge1");
  EXPECT_EQ(log.all(), "");

  hub().battleManager->ClickExitButton();
  EXPECT_EQ(LineupManager::Instance()->GetEnemyNickname(LineupManager::ENEMY::FRIENDLY), "");
}

TEST_F(BattleSetupTest, SceneryIsShownNearCurrentSection) {
  master->SelectedStageID = 3;
  master->handOverMode();
  const GameObject group = create("stage_3_road");
  const GameObject first = create("rock_1_7", group), fourth = create("stage_3_ef4");
  const GameObject unnumbered[] = {create("4", group), create("rock_4", create("stage_3_efx"))};
  const Ref<WorldMapSettingManager> scenery = create("Manager")->add<WorldMapSettingManager>();
  app->frame();

  scenery->SetStartSection(0);
  EXPECT_TRUE(first->active());
  EXPECT_FALSE(fourth->active());
  for (const GameObject& other : unnumbered) EXPECT_TRUE(other->activeInTree());

  scenery->TurnOnAfterSection(0);
  EXPECT_TRUE(fourth->active());
  scenery->TurnOffBeforeSection(2);
  EXPECT_TRUE(first->active());
  scenery->TurnOffBeforeSection(3);
  EXPECT_FALSE(first->active());

  destroy(scenery->object());
  EXPECT_TRUE(first->active());
}

TEST_F(BattleSetupTest, PillarIsRemovedWhenBattleRepeats) {
  startStage(7, 1, {.isChallenge = true});
  const Ref<WorldStageDirectionObject> pillar = findFirst<WorldStageDirectionObject>();
  const GameObject model = pillar->mainObj;
  pillar->delayTime = 1;
  pillar->StartDirection();
  master->LoadScene(GameMaster::STAGE);
  EXPECT_TRUE(playUntil([&] { return !model || model->find("Pencil")->localRotation() != noRotation; }, 10));
  EXPECT_FALSE(model) << "it began to fall while the units were being placed";
}

TEST_F(BattleSetupTest, PillarFallsAndMonsterSwingsByInTheirSection) {
  openField();
  const GameObject below = place(101, RED, {12, 0, 7}, NO_AI), beside = place(101, RED, {18, 0, 7}, NO_AI);
  const Ref<WorldStageDirectionManager> directions = create("Directions")->add<WorldStageDirectionManager>();
  const Ref<WorldStageDirectionObject> pillar =
      create("Pillar", directions->object())->add<WorldStageDirectionObject>();
  pillar->object().setPosition({12.5f, 0, 15});
  pillar->object().setRotation(fromEuler(0, 90, 0));
  pillar->directionType = WorldStageDirectionManager::PILLAR;
  const Ref<WorldStageDirectionObject> vine = create("Vine", directions->object())->add<WorldStageDirectionObject>();
  vine->directionType = WorldStageDirectionManager::VINE;
  pillar->sectionNo = vine->sectionNo = 2;
  directions->start(directions->SetWorldSectionDirection());

  directions->StartWorldSectionDirection(1);
  app->runFor(1.5f);
  picture("setup-pillar-stands");
  EXPECT_FALSE(StageAnimationHandler::of(below)->isKnocked());

  directions->StartWorldSectionDirection(2);
  app->runFor(1.5f);
  picture("setup-pillar");
  EXPECT_TRUE(StageAnimationHandler::of(below)->isKnocked());
  EXPECT_FALSE(StageAnimationHandler::of(beside)->isKnocked());
  app->runFor(1);
  EXPECT_FALSE(pillar->mainObj->active());

  app->runFor(1);
  EXPECT_TRUE(vine->subObj && vine->subObj->activeInTree());
  app->runFor(4);
  EXPECT_FALSE(vine->mainObj->active());
  EXPECT_EQ(log.all(), "");
}
