// The war island's map, its fellowships, and the raids.
#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/hud/setting_panel.h"
#include "battle/interaction/interaction_manager.h"
#include "core/base/deployment.h"
#include "core/base/id_list.h"
#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "data/tables/stage_unit_script.h"
#include "engine/net/network_faults.h"
#include "engine/physics/collider.h"
#include "engine/scene/clock.h"
#include "engine/ui/button.h"
#include "island_test.h"
#include "lobby/ui_view_manager.h"
#include "modes/war_island/hub/fellowship_button.h"
#include "modes/war_island/hub/fellowship_script.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "modes/war_island/hub/war_island_view.h"
#include "rules/raid_bosses.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/rewards.h"

using namespace engine;

namespace {

struct RaidTest : IslandTest {
  // A Monday, on which the boss is King Overdue.
  RaidTest() {
    setWallClock([] { return Date(2026, 6, 8, 12); });
  }

  static GameObject boss() { return hub().unitController->GetSuperMonster(); }
  static GameObject part(int index) { return boss()->get<SuperMonsterController>()->subParts.at(std::size_t(index)); }

  void summon(int id = raidBoss::overdue) {
    prepareAccount("Rowan", [id](Account& account) { account.record_info.SummonID = id; });
    go("ToSummon");
    go("SummonButton", 1.5f);
  }
};

using IslandMapTest = IslandTest;

TEST_F(IslandMapTest, StartPanelIsShownOnlyOnPages) {
  enterIsland();
  EXPECT_FALSE(isShown("WarIsland/StartPanel"));
  go("ToDefence");
  go("LineupButton");
  back();
  EXPECT_TRUE(isShown("WarIsland/StartPanel")) << "the page comes back with it";
  go("DropItemButton");
  go("BackButton");
  EXPECT_FALSE(isShown("DropPopup"));
  go("ToDefence");
  back();
  EXPECT_TRUE(isShown("ToDefence"));
  EXPECT_FALSE(isShown("WarIsland/StartPanel"));
}

TEST_F(IslandMapTest, LineupReturnsToSamePage) {
  enterIsland();
  UIViewManager::Instance()->GoView(View::WarIsland, "summon");  // as a tutorial does
  wait(1);
  back();
  go("ToDefence");
  go("LineupButton");
  back(1);
  look();
  EXPECT_TRUE(isShown("DefencePage"));
}

TEST_F(IslandMapTest, PageOpenedFromPageReturnsToMap) {
  enterIsland();
  go("ToDefence");
  UIViewManager::Instance()->GoView(View::WarIsland, "summon");  // as a tutorial does
  wait(1);
  EXPECT_TRUE(isShown("SummonPage"));
  back(1);
  EXPECT_FALSE(isShown("DefencePage")) << "its start panel would begin a raid";
  EXPECT_TRUE(isShown("ToDefence"));
}

TEST_F(IslandMapTest, ConquestIsLimitedToListedPlayers) {
  enterIsland();
  deployment().conquestPlayers = {"rowan"};
  findFirst<WarIslandView>()->OnClickConquest();
  deployment().conquestPlayers.clear();
  wait();
  EXPECT_TRUE(isShown("ToConquest"));
  findFirst<WarIslandView>()->OnClickConquest();
  wait();
  EXPECT_FALSE(isShown("ToConquest"));
}

TEST_F(IslandMapTest, FullFellowshipIsClaimedOnce) {
  enterIsland([](Account& account) { account.record_info.FellowshipDefenceExp = 106; });
  EXPECT_TRUE(isShown("FellowshipDefenceButton/BoxImage"));
  EXPECT_EQ(textAt("FellowshipSummonButton/LvText"), "0%");
  go("FellowshipDefenceButton");
  EXPECT_EQ(stored().record_info.FellowshipDefenceLv, 1);
  EXPECT_EQ(textAt("FellowshipDefenceButton/LvText"), "1.05%");
  EXPECT_FLOAT_EQ(findFirst<WarIslandView>()->FellowshipDefenceButton->FellowshipImage->fill(), 0.0105f);

  const FellowshipButton& gauge = *findFirst<WarIslandView>()->FellowshipSummonButton;
  gauge.SetExp(99, FellowshipScript::LevelExpSum.at(100));
  EXPECT_TRUE(gauge.BoxImage->active());
  gauge.SetExp(100, 0);
  EXPECT_EQ(gauge.LvText->text(), "100%");
  EXPECT_FALSE(gauge.button->interactable());
}

TEST_F(RaidTest, GradesOpenInOrderAndBossCanBeGivenUp) {
  enterIsland([](Account& account) { account.record_info.SummondRankList[raidBoss::overdue] = 1; });
  go("ToSummon");
  EXPECT_NE(press("RankDown"), "") << "grade E is the lowest";
  EXPECT_TRUE(textAt("SummonPage/Choice/SummonText").starts_with("Grade E"));
  for (int i = 0; i < 5; ++i) go("RankUp", 0.1f);
  EXPECT_NE(press("RankUp"), "") << "grade S is the highest";
  EXPECT_TRUE(isShown("SummonPage/Stage/LockImage"));
  go("SummonButton");
  EXPECT_EQ(takeBoxText(), "First defeat King Overdue at grade A.");
  back();
  go("ToSummon");
  EXPECT_TRUE(textAt("SummonPage/Choice/SummonText").starts_with("Grade S")) << "the choice stays";

  for (int i = 0; i < 4; ++i) go("RankDown", 0.1f);
  go("SummonButton");
  EXPECT_EQ(stored().record_info.SummonRank, 2);
  EXPECT_TRUE(isShown("WarIsland/StartPanel"));
  go("GiveUpButton");
  EXPECT_EQ(takeBoxText(), Lang::MSG("SUMMON_CLEAR_DESC1") + "\n" + Lang::MSG("SUMMON_CLEAR_DESC2"));
  go("GiveUpButton");
  go("YesButton");
  EXPECT_EQ(stored().record_info.SummonRank, 0);
  EXPECT_FALSE(isShown("WarIsland/StartPanel"));
}

TEST_F(RaidTest, FallenBossIsReplacedOnMap) {
  enterIsland([](Account& account) {
    RecordInfo& record = account.record_info;
    std::tie(record.SummonID, record.SummonRank, record.SummonHP) = std::tuple(raidBoss::bookworm, 4, "0,0,0,0");
    record.SummondRankList[raidBoss::overdue] = 1;
  });
  EXPECT_EQ(textAt("ToSummon/Sign/Standing"), "King Overdue");
  go("ToSummon");
  EXPECT_TRUE(textAt("SummonPage/Choice/SummonText").starts_with("Grade E\nKing Overdue")) << "the choice starts anew";
}

TEST_F(RaidTest, NewDayUpdatesOpenIsland) {
  enterIsland([](Account& account, const GameTables& tables) {
    keepUp(account, tables);
    account.record_info.DailySummon = 5;
  });
  summon();
  go("BattleButton");
  EXPECT_EQ(takeBoxText(), Lang::MSG("DONT_FELLOWSHIP"));
  go("GiveUpButton");
  go("YesButton");
  go("SummonButton");

  setWallClock([] { return Date(2026, 6, 9, 0, 1); });
  go("BattleButton");
  EXPECT_EQ(takeBoxText(), Lang::MSG("TIME_UPDATE"));
  EXPECT_TRUE(UIViewManager::Instance()->IsMain());
  EXPECT_EQ(stored().record_info.DailySummon, 0);
  EXPECT_EQ(record().SummonID, raidBoss::overdue) << "it was summoned";

  go("WarIsland/Button", 2);
  look("raid-new-day");
  EXPECT_TRUE(isShown("WarIsland/StartPanel")) << "the page is still open";
  go("GiveUpButton");
  go("YesButton");
  setWallClock([] { return Date(2026, 6, 10, 0, 1); });
  EXPECT_EQ(record().SummonID, raidBoss::rubout);
  EXPECT_FALSE(TopPanel::Instance->CheckStandardTime(false));
  awaitReplies();
  EXPECT_EQ(record().SummonID, raidBoss::mildew);
}

TEST_F(RaidTest, IncompleteBossRecordIsHarmless) {
  enterIsland();
  record().UpdateSummon(0, 0, 0, "");
  go("ToSummon");
  back();
  record().UpdateSummon(raidBoss::overdue, 0, 1, "500");
  go("ToSummon", 1.5f);
  EXPECT_TRUE(isShown("overdue/Part3/Piece"));
}

TEST_F(RaidTest, WoundsLastUntilBossFalls) {
  enterIsland();
  summon();
  startBattle();
  const int goldBefore = stored().gold;
  wait(3);
  strikeDown(part(0));
  wait(1);
  hub().gameTimeManager->SetTimeLimit(0);
  awaitResult();
  EXPECT_FALSE(hub().ResultUIManager->resultUiData->isWin);
  EXPECT_EQ(hub().ResultUIManager->resultUiData->gold, stored().gold - goldBefore - rewards::summonLoot(1, 1));
  const int lostScore = storedAccount().bestScores.at("summon"), left = record().GetSummonCoreHP();
  EXPECT_EQ(splitIds(record().SummonHP)->at(1), 0);

  returnToIsland();
  go("ToSummon", 1.5f);
  EXPECT_EQ(textAt("overdue/Part1/Note/InfoDesc1"), "- Destroyed");
  go("BattleButton", 2.2f);
  ASSERT_EQ(press("YesButton"), "");
  awaitLoading();
  int most = 0;
  ASSERT_TRUE(playUntil([&] {
    most = std::max(most, status(boss()).curHp);
    return hub().gameTimeManager->GetTime() > 3;
  }));
  EXPECT_EQ(most, left) << "it never seems whole";
  EXPECT_FALSE(part(0)->active());

  strikeDown(boss());
  awaitResult();
  EXPECT_TRUE(hub().ResultUIManager->resultUiData->isWin);
  EXPECT_GT(storedAccount().bestScores.at("summon"), lostScore);
  EXPECT_TRUE(record().IsClearSummonRank(raidBoss::overdue, 1));
  returnToIsland();
  go("ToSummon", 1.5f);
  EXPECT_TRUE(isShown("SummonButton")) << "the fallen boss has made room";
}

TEST_F(RaidTest, SupplyBoxesComeOneByOne) {
  enterIsland(prepared::heroesAt(1, 0));
  summon(raidBoss::mildew);
  startBattle();
  StageAIHandler::pauseAllAI();
  const auto boxes = [] {
    return std::ranges::count(hub().unitController->redTeam, Unit::KIND::OBJECT_DESTROY, &BattleUnit::Kind);
  };
  ASSERT_TRUE(playUntil([] {
    StageAIHandler::pauseAllAI();
    return hub().gameTimeManager->GetTime() > 125;
  }));
  ASSERT_EQ(boxes(), 1);
  strikeDown(hub().unitController->findUnit(StageUnitScript::SUPPLY_BOX_UNIT_ID));
  wait(2);
  EXPECT_FALSE(battle::play()->isOver);
}

TEST_F(RaidTest, RaidCanEndWithCrystalMapOpen) {
  enterIsland();
  summon(raidBoss::rubout);
  startBattle();
  const auto hasFallen = [](int slot) { return hub().interactionManager->GetInteractionHandler(slot)->IsDie(); };
  for (int slot = 0; slot < 3; ++slot) {
    go("InteractionButton");
    go("Crystal" + std::to_string(slot));
    for (const char* hero : {"BattleSlot0", "BattleSlot1"}) go(hero, 0);
    ASSERT_TRUE(playUntil([&] { return hasFallen(slot); }));
    wait();
  }
  go("InteractionButton");
  ASSERT_TRUE(playUntil([] { return battle::play()->isOver; }));
  EXPECT_TRUE(hub().interactionManager->IsInteractionMode());
  awaitResult();
  EXPECT_FALSE(hub().interactionManager->IsInteractionMode());
}

struct EachBossTest : RaidTest, testing::WithParamInterface<int> {};

TEST_P(EachBossTest, BossIsFoughtAndReported) {
  enterIsland();
  summon(GetParam());
  startBattle();
  EXPECT_EQ(status(boss()).getUnit()->id, GetParam());
  const auto looksAlike = [](const auto& row) { return row->prefab == status(boss()).getUnit()->prefab; };
  EXPECT_EQ(std::ranges::count_if(StageUnitScript::GET_LIST(), looksAlike), 1);
  awaitResult();
  EXPECT_EQ(hub().ResultUIManager->resultUiData->isWin, stored().record_info.SummonHP.starts_with("0,"));
  EXPECT_EQ(stored().record_info.TotalSummon, 1);
}

TEST_P(EachBossTest, BossIsChainedWithAndWithoutCutScene) {
  enterIsland(prepared::allHeroes() + prepared::heroesAt(30, 1) + prepared::lineup({1, 4, 9, 2, 5}));
  summon(GetParam());
  SettingManager::SettingData& settings = SettingManager::Instance()->settingData;
  settings.battleSettings[SettingPanel::CHAIN_AUTO_USE] = true;
  startBattle();
  const GameObject arena = findObject("DestructionObjects");
  for (const int hasCutScene : {1, 0}) {
    settings.chainSkill = hasCutScene;
    // The test knocks the boss down: it is immune to debuffs, and hits knock it down only by chance.
    ASSERT_TRUE(playUntil([] {
      const bool isDue = hub().gameTimeManager->GetTime() > 4 && !StageAnimationHandler::of(boss())->isKnocked();
      if (isDue) StageAnimationHandler::of(boss())->SendKnockDown(party()[0], 0);
      return hub().chainAttackManager->isPlayingChainAttack || battle::play()->isOver;
    }));
    ASSERT_TRUE(hub().chainAttackManager->isPlayingChainAttack);
    const int health = status(boss()).curHp;
    const Vec3 place = boss()->position(), size = boss()->localScale();
    if (hasCutScene) {
      app->runUntil([] { return false; }, 4.5f);
      look("raid-chain-" + std::to_string(GetParam()));
    }
    ASSERT_TRUE(playUntil([] { return gameClock().timeScale > 0.01f; }));
    EXPECT_LT(status(boss()).curHp, health);
    EXPECT_LT(distance(boss()->position(), place), 0.1f);
    EXPECT_EQ(boss()->localScale(), size);
    EXPECT_TRUE(app->runUntil([] { return !StageAnimationHandler::of(boss())->isKnocked(); }, 10));
    if (!hasCutScene) break;

    hub().gameTimeManager->SetTimeLimit(0);
    awaitResult();
    GameMaster::Instance()->LoadScene(GameMaster::WARISLAND_SUMMON);
    awaitFight();
    EXPECT_TRUE(arena);
  }
}

TEST_F(RaidTest, BossSkillDestroysColumn) {
  enterIsland();
  summon();
  startBattle();
  wait(3);
  const GameObject column = boss()->get<SuperMonsterController>()->destructionObjs.at(0);
  ASSERT_TRUE(playUntil([&] {
    column->setPosition(boss()->position() + boss()->forward() * 4.f);  // too far away to be pushed over
    return !column->get<Collider>()->isEnabled() || battle::play()->isOver;
  }));
  EXPECT_TRUE(StageAnimationHandler::of(boss())->CheckPlayingAttackAndSkill());
  wait(5);
  EXPECT_FALSE(column);
}

INSTANTIATE_TEST_SUITE_P(Raids, EachBossTest, testing::ValuesIn(raidBoss::all));

}  // namespace
