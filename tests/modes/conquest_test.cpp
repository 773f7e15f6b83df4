#include "conquest_test.h"

#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "battle/loading/factory_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "core/base/compress_util.h"
#include "rules/battles.h"

using namespace engine;
using namespace std::chrono_literals;
using testing::HasSubstr;

ConquestTest::~ConquestTest() {
  bea.reset();
  app.reset();
  FactoryManager::SetFactorMananger(nullptr);
}

void ConquestTest::SetUp() {
  setWallClock([] { return Date(2026, 6, 8, 12); });  // a fixed time, so that no rival chats
  const Preparation fit = prepared::heroesAt(20, 10) + [](Account& account) { account.gold = gold; };
  logIn("Bea", fit);
  const std::string address = party.Adress;
  HttpAgent::SESSION.clear();  // Bea's session at the server persists
  enterLobby(fit);
  bea = std::make_unique<BareSocket>(address);
  ASSERT_TRUE(comes([this] { return bea->socket.isOpen(); }));
  beaSays("ConquestLogin", {{"nickname", "Bea"}});
  go("WarIsland/Button");
  go("ToConquest");
  ASSERT_TRUE(comes([this] { return party.isLoggedIn; }));
  app->frame();  // a search that began now would ask the server at once
}

bool ConquestTest::arrives(const std::function<bool()>& condition) {
  for (int i = 0; i < 5000 && !condition(); ++i) {
    std::this_thread::sleep_for(1ms);
    WebSocket::pollAll();
  }
  return condition();
}

bool ConquestTest::comesInTime(const std::function<bool()>& condition) const {
  return arrives([&] { return condition() || (app->frame(), condition()); });
}

void ConquestTest::beaSays(const std::string& message, WebSocketAgent::Body body) {
  bea->heard.clear();
  bea->say(message, body);
  ASSERT_TRUE(arrives([&] { return bea->heard.find(message) != std::string::npos; })) << message;
}

void ConquestTest::letBeaFight(int stage, const Log& battle, const std::string& damage) {
  beaSays("ConquestBattle", {{"stage", stage}});
  beaSays("ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(battle.text)}, {"damage", damage}});
}

void ConquestTest::letBeaConquer(std::initializer_list<int> stages) {
  for (const int stage : stages) {
    passAtServer(120s);
    const bool isRaid = stage == 6 || stage == 17;
    letBeaFight(stage, Log::ofFiveHeroes().end(isRaid ? 1 : 0));
    ASSERT_TRUE(bea->heard.find("hasConquered\\\":true") != std::string::npos) << "stage " << stage << " has held";
  }
}

void ConquestTest::letBeaConquer() {
  letBeaConquer({3, 6, 9, 12, 14, 15, 16, 17});
  ASSERT_TRUE(arrives([this] { return conquest.result.has_value(); }));
}

void ConquestTest::enterBy(const char* button) {
  go(button);
  go("YesButton", 0);
  ASSERT_TRUE(comes([this] { return party.isInRoom(); })) << "no room: " << takeBoxText();
  wait();
}

void ConquestTest::joinBea() {
  beaSays("ConquestCreate", {{"rank", 0}, {"secret", false}});
  enterBy("SearchButton");
  ASSERT_TRUE(party.member("Bea")) << "the search has led into another room";
}

void ConquestTest::waitForRoom() {
  ASSERT_TRUE(arrives([this] { return party.isInRoom(); }));
}

void ConquestTest::getReady() {
  go("Member2", 0);
  ASSERT_TRUE(comes([this] { return party.isGameStartCounting; }));
}

void ConquestTest::play() {
  joinBea();
  getReady();
  wait(6.5f);
  passAtServer(6s);
  ASSERT_EQ(party.NowState, party.Game);
  // Waits for the state of the game. After that, the server sends nothing until it receives a message or `passAtServer`
  // is called.
  ASSERT_TRUE(arrives([this] { return conquest.ownEntry(); })) << "the server hasn't begun the game";
}

void ConquestTest::leave() {
  back();
  go("YesButton", 1.5f);
}

void ConquestTest::winAndVanish() {
  party.CloseSocket();
  {
    BareSocket rowan(party.Adress);
    ASSERT_TRUE(arrives([&] { return rowan.socket.isOpen(); }));
    rowan.say("ConquestLogin", {{"nickname", "Rowan"}});
    rowan.say("ConquestBattle", {{"stage", 1}});
    rowan.say("ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(Log::ofFiveHeroes().end(0).text)}});
    ASSERT_TRUE(arrives([&] { return rowan.heard.find("contribute") != std::string::npos; }));
    beaSays("ConquestMacroChat", {{"msg", "1"}});
    bea->heard.clear();  // removes the news of his first disconnection
  }
  ASSERT_TRUE(arrives([this] { return bea->heard.find("true,false]") != std::string::npos; }));
}

void ConquestTest::beginBattle() {
  const GameMaster& master = *GameMaster::Instance();
  go("StagePanel/Stage1");
  go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
  ASSERT_TRUE(comes([&] { return !master.isLoadingComplete; })) << "no battle: " << takeBoxText();
  ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
}

void ConquestTest::strikeInBattle(int unit, int share) {
  const GameMaster& master = *GameMaster::Instance();
  ASSERT_TRUE(comes([&] { return !master.isLoadingComplete; }));
  wait(0.1f);
  EXPECT_THAT(textAt("SecondLineLabel"), HasSubstr(">" + std::to_string(share) + "%"));
  look("wounded-" + std::to_string(unit));
  ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
  const StageResourceManager& hub = *battle::hub();
  ASSERT_TRUE(app->runUntil([&] { return hub.gameTimeManager->IsBattleStart(); }, 60));
  const GameObject boss = hub.unitController->findUnit(unit);
  Units heroes, others;
  hub.unitController->GetBlueTeam(false, heroes);
  const auto strike = [&](const GameObject& enemy, int damage) {
    StageAnimationHandler::sendCommandDoDamageEvent(enemy, {.attacker = heroes.at(0), .damage = damage});
  };
  // Defeats the enemies that come before the boss.
  ASSERT_TRUE(app->runUntil(
      [&] {
        others.clear();
        hub.unitController->GetRedTeamWaveStart(others);
        const bool isThere = std::ranges::count(others, boss) > 0;
        for (const GameObject& enemy : others)
          if (!isThere) strike(enemy, 1'000'000);
        return isThere;
      },
      200));
  wait(1);
  EXPECT_NEAR(shareInBattle(unit), share, 2);
  strike(boss, boss->get<StageUnitStatus>()->GetBaseHP() / 4);
  wait(0.1f);
  EXPECT_EQ(textAt("mobHP"), std::to_string(shareInBattle(unit)) + "%");
  look("struck-" + std::to_string(unit));
}

int ConquestTest::shareInBattle(int unit) {
  const StageUnitStatus& boss = *battle::units()->findUnit(unit)->get<StageUnitStatus>();
  return bossShareLeft(boss.curHp, boss.GetBaseHP());
}
