// Battles of the league and friendly battles, played in full and reported to the server.
#include "app/game_master.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "core/base/setting_manager.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "engine/device/input.h"
#include "engine/net/network_faults.h"
#include "engine/view/camera.h"
#include "lobby/ui_view_manager.h"
#include "modes/campaign/league/league_hero_manager.h"
#include "modes/campaign/league/league_play_controller.h"
#include "modes/campaign/league/league_view.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"
#include "screen_test.h"
#include "server/account.h"
#include "tour/unreliable_network.h"

using namespace engine;
using namespace battle;

namespace {

struct DuelTest : ScreenTest {
  DuelTest() {
    game->dice = Dice(7);
    setWallClock([] { return Date(2026, 6, 10, 12); });  // a fixed time, as the week decides which heroes rest
  }
  ~DuelTest() override {
    app.reset();
    FactoryManager::SetFactorMananger(nullptr);
  }

  void enter(int points, int level = 30) {
    enterLobby(prepared::rich() + prepared::heroesAt(level, level) +
               [=](Account& account) { account.league.points = points; });
    go("Against others/League");
  }
  void awaitFight() {
    awaitReplies();
    ASSERT_TRUE(
        app->runUntil([] { return master().IsPVP() && master().LoadingPanel && !master().LoadingPanel->active(); }, 60))
        << log.all();
    ASSERT_TRUE(app->runUntil([] { return hub()->gameTimeManager->IsBattleStart(); }, 60)) << log.all();
  }
  // Kills heroes of the opponent.
  static void strikeDown(std::initializer_list<std::size_t> slots) {
    for (const std::size_t slot : slots)
      StageAnimationHandler::sendCommandDoDamageEvent(heroes().redHeros[slot],
                                                      {.attacker = heroes().blueHeros[0], .damage = 1'000'000});
  }
  void playOut() {
    EXPECT_TRUE(app->runUntil([] { return CommandManager::Instance()->commandMode == CommandManager::CLIENT; }, 600));
    wait(2);
    awaitReplies();
  }

  static GameMaster& master() { return *GameMaster::Instance(); }
  static LeagueHeroManager& heroes() { return *findFirst<LeagueHeroManager>(); }
  static const ResultUIData& result() { return *BatterySavingManager::Instance()->GetResultData().back(); }
};

}  // namespace

TEST_F(DuelTest, LeagueVictoryIsReportedButReplayIsNot) {
  enter(60, 10);
  master().SceneToLeague(true);
  awaitFight();
  EXPECT_EQ(master().enemyLeagueGrade, 1);
  for (const char grade : {'e', 'd', 'c'})
    EXPECT_EQ(findPath(std::string("hero_league_grade_") + grade)->active(), grade == 'd');
  EXPECT_TRUE(play()->IsInSectionRange({-12, 5, 14.4f}));
  EXPECT_FALSE(play()->IsInSectionRange({0, 0, -14.5f}));

  strikeDown({3, 4});  // so that the player wins against any team
  playOut();
  ASSERT_TRUE(result().isWin);
  EXPECT_EQ(result().win_point, storedAccount().league.points - 60);
  EXPECT_EQ(result().box_point, 1);
  EXPECT_EQ(stored().record_info.TotalLeagueKill, 5);
  EXPECT_EQ(LineupManager::Instance()->GetEnemyNickname(LineupManager::ENEMY::LEAGUE), "");

  master().LoadScene(master().LoadedScene, View::main, "", CommandManager::REPLAY);
  app->frames(3);
  awaitFight();
  playOut();
  EXPECT_FALSE(hub()->ResultUIManager->object().active());
  EXPECT_EQ(stored().record_info.TotalLeague, 1);
}

TEST_F(DuelTest, CameraFollowsSpread) {
  enter(60, 9);
  master().SceneToLeague(true);
  awaitFight();
  const MapJsonManager::CameraData& data = *battle::mapSetting()->cameraData;
  wait(1);
  setTimeScale(0);
  for (const GameObject& hero : heroes().blueHeros) hero->setPosition({0, 0, -6.2f});
  for (const GameObject& hero : heroes().redHeros) hero->setPosition({0, 0, 8.2f});
  app->frames(100);
  EXPECT_NEAR(camera()->mainCameraObject->localPosition().z, data.DefaultCameraPositionZ + 1 + 5, 0.1f);
  EXPECT_NEAR(camera()->mainCamera->fieldOfView, (data.MinCameraFOV + data.MaxCameraFOV) / 2, 0.1f);

  camera()->switchCameraFix();
  camera()->mainCameraObject->setRotation(fromEuler(30, 15, 0));  // as left by an interrupted clip
  app->frames(100);
  EXPECT_NEAR(camera()->mainCamera->fieldOfView, data.MaxCameraFOV, 0.1f);
  for (const Vec3& rim : {Vec3(12, 0, 0), {-12, 0, 0}, {0, 0, 14}, {0, 0, -14}}) {
    const Vec3 seen = camera()->getUICameraPos(rim);
    EXPECT_TRUE(std::abs(seen.x) < 640 && seen.y > -236 && seen.y < 296) << rim.x << " " << rim.z;
  }
  setTimeScale(1);
}

TEST_F(DuelTest, TimeoutAndLeavingAreDefeats) {
  enter(40, 7);
  master().SceneToLeague(true);
  awaitFight();
  hub()->gameTimeManager->SetTimeLimit(0.1f);
  playOut();
  EXPECT_FALSE(result().isWin);
  EXPECT_EQ(storedAccount().league.points, 36);

  HttpAgent::TIME_CHECK_CLEAR();
  master().SceneToLeague(true);
  awaitReplies();
  app->frames(3);
  awaitFight();
  hub()->battleManager->ClickExitButton();
  ASSERT_TRUE(app->runUntil([] { return bool(findFirst<LeagueView>()); }));
  wait();
  EXPECT_EQ(UserRecord::Instance()->LeagueWP, 32);
}

TEST_F(DuelTest, RefusedResultLeadsOutAndLateOneIsAwaited) {
  enter(60);
  master().SceneToLeague(true);
  awaitFight();
  forgetBattle();
  playOut();
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG("21"));
  EXPECT_EQ(hub()->ResultUIManager->resultUiData->win_point, 0);

  HttpAgent::TIME_CHECK_CLEAR();
  go("startButton");
  go("YesButton");
  awaitFight();
  bool isAnswered = false;
  http::setNetworkFaults([&](const std::string&) { return http::NetworkFault{.isDue = [&] { return isAnswered; }}; });
  hub()->gameTimeManager->SetTimeLimit(0.1f);
  const auto pressBack = [this] {
    input().feedKeyDown(Key::Escape);
    input().feedKeyUp(Key::Escape);
    app->runFor(1);
  };
  ASSERT_TRUE(app->runUntil([] { return play()->isOver; }));
  pressBack();
  EXPECT_EQ(takeBoxText(), "") << "the battle is still ending";
  ASSERT_TRUE(app->runUntil([] { return isShown("PopupPanelMsg(Clone)"); }));
  EXPECT_EQ(takeBoxText(), Lang::MSG("NetworkError"));
  pressBack();
  isAnswered = true;
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); })) << "the result is only late";
  http::setNetworkFaults({});
  EXPECT_FALSE(isShown("PopupPanelMsg(Clone)"));
}

TEST_F(DuelTest, FriendlyBattleUsesStoredLineup) {
  prepareAccount(
      "Ada", prepared::heroesAt(30, 10) + prepared::lineup({9, 1, 2, 5, 10}) +
                 [](Account& account) { account.l_formation[LineupManager::FRIENDLY] = 4; });
  enter(0, 15);
  master().friendlyEnemyName = "Ada";
  master().SceneToFriendly(true);
  awaitFight();
  EXPECT_EQ(master().friendlyEnemyName, "Ada") << "is met again";
  EXPECT_FLOAT_EQ(play()->getRankPoint(), 1.1f);
  const Units chosen = heroes().GetChainAttackers(std::array{1, 0, 12}, false, LineupManager::ENEMY::FRIENDLY);
  EXPECT_EQ(chosen, (Units{heroes().redHeros[1], nullptr, nullptr}));
  EXPECT_TRUE(heroes().GetChainAttackers(std::array{0, 0, 0}, false, LineupManager::ENEMY::FRIENDLY).at(0));

  playOut();
  EXPECT_GT(result().point, 1.1f * (play()->getGiveAllDamage() + play()->getGetAllDamage()));
  EXPECT_EQ(storedAccount().league.points, 0);
}

TEST_F(DuelTest, OpponentPlaysChainAttack) {
  prepareAccount("Ada", prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::lineup({1, 4, 9, 2, 10}));
  enter(0, 29);  // one rank too low for a chain attack by the player's heroes
  SettingManager::Instance()->settingData.chainSkill = 1;
  master().friendlyEnemyName = "Ada";
  master().SceneToFriendly(true);
  const auto isChaining = [] { return hub()->chainAttackManager->isPlayingChainAttack; };
  awaitFight();
  wait(0.5f);
  strikeDown({1, 2, 3});  // the opponent's chain attack needs only the first hero
  heroes().blueHeros[0]->get<StageAnimationHandler>()->SendKnockDown(heroes().redHeros[0], 0);
  ASSERT_TRUE(app->runUntil(isChaining, 5));
  app->frames(300);  // game time almost stands still meanwhile
  look("red-chain");
}
