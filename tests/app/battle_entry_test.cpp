#include "battle/hud/battle_loading_scene_prefab.h"
#include "core/scene_test.h"
#include "core/tables/lang.h"
#include "core/ui/ui_define.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "modes/start_requests.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/defence/defence_manager.h"
#include "net/http_agent.h"
#include "net/req_key.h"

using namespace engine;

namespace {

struct BattleEntryTest : SceneTest {
  UserData& user = *UserData::Instance();
  UserRecord& record = *UserRecord::Instance();
  BattleEntryTest() {
    ReqKey::AuthKey = "00";
    UIDefine::GAME_SERVER_URL = "http://127.0.0.1:1/";  // where no server is
    UIDefine::SET_SERVER_URL("");
  }
  ~BattleEntryTest() override {
    ReqKey::AuthKey.clear();
    UIDefine::GAME_SERVER_URL.clear();
    UIDefine::SET_SERVER_URL("");
  }
  static bool boxOpen() { return findObject("PopupPanelMsg(Clone)") || findObject("PopupPanelResource(Clone)"); }
};

}  // namespace

TEST_F(BattleEntryTest, BattleCostGrowsWithDailyTries) {
  record.LeagueTry = 2;
  record.SummonRank = 3;
  EXPECT_EQ(master->GetBattleCost(GameMaster::LEAGUE, 3), 1800);
  EXPECT_EQ(master->GetBattleCost(GameMaster::WARISLAND_SUMMON, 2), 900);
  EXPECT_EQ(master->GetBattleCost(GameMaster::WARISLAND_DEFENCE, 1), 200);
  record.TotalDefenceRound = 7;
  EXPECT_EQ(master->GetBattleCost(GameMaster::WARISLAND_DEFENCE, 2), 2400);
  ConquestPartyManager::Instance()->rank = 5;
  EXPECT_EQ(master->GetBattleCost(GameMaster::CONQUEST, 4), 15000);
  EXPECT_EQ(master->GetBattleCost(GameMaster::STAGE, 1), 0);
  user.SuperPassTime = Date::utcNow() + fromSeconds(60);
  EXPECT_EQ(master->GetBattleCost(GameMaster::LEAGUE, 3), 0);
}

TEST_F(BattleEntryTest, RetryCountIsLimitedByDailyPlays) {
  struct {
    LineupManager::KIND kind;
    int played, most;
  } const cases[] = {{LineupManager::WORLD, 0, 9}, {LineupManager::SUMMON, 2, 2}, {LineupManager::SUMMON, 5, 0}};
  for (const auto& [kind, played, most] : cases) {
    master->DecRetry();
    record.DailySummon = played;
    int added = 0;
    while (added < 20 && master->IncRetry(kind) != -1) ++added;
    EXPECT_EQ(added, most);
    EXPECT_EQ(master->GetRetryCount(kind), most);
  }
  EXPECT_EQ(master->DecRetry(LineupManager::SUMMON), -1);
}

TEST_F(BattleEntryTest, SetLastRetryIsLimitedByDailyPlays) {
  for (int i = 0; i < 2; ++i) master->IncRetry(LineupManager::SUMMON);
  master->SceneToSummon(true);
  for (const auto& [played, repeats] : {std::pair(0, 2), {3, 1}, {5, 0}}) {
    record.DailySummon = played;
    master->SetLastRetry(LineupManager::SUMMON);
    EXPECT_EQ(master->GetRetryCount(LineupManager::SUMMON), repeats) << played;
  }
  const bool isGivenUp = app->runUntil([] { return !findFirst<HttpAgent>(); }, HttpAgent::longestWait + 10);
  EXPECT_TRUE(isGivenUp) << "there is no server for the raid";
}

TEST_F(BattleEntryTest, QuestionOnlyForPricesAndRepeats) {
  load(GameMaster::UIFLOW);
  HeroData::INIT({}, {});
  for (int hero = 1; hero <= LineupManager::MEMBEM_MAX; ++hero) LineupManager::Instance()->SetLineupForTutorial(hero);
  master->BattleStart(LineupManager::LEAGUE);
  EXPECT_FALSE(boxOpen()) << "the first league battle is free";
  master->IncRetry(LineupManager::WORLD);
  master->BattleStart(LineupManager::WORLD);
  EXPECT_EQ(findObject("PopupPanelMsg(Clone)")->findByName("Desc")->get<Text>()->text(), "Fight 2 battles in a row?");
  record.LeagueTry = 1;
  master->BattleStart(LineupManager::LEAGUE);
  EXPECT_EQ(findObject("PopupPanelResource(Clone)")->findByName("Desc")->get<Text>()->text(),
            "Start a league battle? It costs 200 gold.");
  destroy(findObject("PopupPanelResource(Clone)"));
}

TEST_F(BattleEntryTest, StartReplyLoadsBattleScene) {
  user.SetStageNow(1, 3);
  StageStart stage;
  stage.stage_id = 1000;
  master->Started(stage);
  EXPECT_EQ(master->LoadedScene, GameMaster::UIFLOW) << "a stage that this version doesn't know";
  stage.stage_id = 1;
  stage.stage_now = 4;  // the stage's three parts are completed
  stage.seed = "s1";
  master->Started(stage);
  EXPECT_FALSE(master->IsChallenge);
  arrive();
  stage.stage_now = 5;
  master->Started(stage);
  EXPECT_TRUE(master->IsChallenge);
  EXPECT_EQ(master->SelectedStageNow, 1);
  EXPECT_EQ(master->Seed, "s1");
  arrive();

  user.Gold = 1000;
  record.LeagueTry = 2;
  LeagueStart league;
  league.E = "19";
  master->Started(league);
  EXPECT_EQ(user.Gold, 1000) << "a refusal costs nothing";
  EXPECT_EQ(master->LoadedScene, GameMaster::STAGE);
  league.E = "0";
  league.enemy_wp = 500;
  master->Started(league);
  EXPECT_EQ(user.Gold, 600);
  EXPECT_EQ(record.LeagueTry, 3);
  EXPECT_EQ(master->GetSceneName(GameMaster::LEAGUE, 0), "League_A");
}

TEST_F(BattleEntryTest, RepeatsEndWithTheLastBattle) {
  load(GameMaster::STAGE, 1);
  master->IncRetry(LineupManager::WORLD);
  master->SceneToWorld(true);
  EXPECT_TRUE(master->IsAutoPlaying());
  EXPECT_TRUE(master->IsFirstAutoBattle());
  EXPECT_TRUE(master->CheckRetry());
  EXPECT_FALSE(master->IsFirstAutoBattle());
  EXPECT_FALSE(master->CheckRetry());
  master->SetLastRetry();
  EXPECT_EQ(master->GetRetryCount(), 1);
  load(GameMaster::UIFLOW);
  EXPECT_EQ(master->GetRetryCount(LineupManager::WORLD), 0) << "whoever leaves ends the run";

  ConquestGameManager::Instance()->SelectStageId = 4;
  master->SceneToConquest();
  EXPECT_FALSE(master->IsAutoPlaying()) << "its cards would choose themselves";
}
