// The conquest's screens against the real server. Bea is a second player on a bare socket.
#include <gmock/gmock.h>

#include "app/game_master.h"
#include "bare_socket.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/loading/factory_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "community/clan/clan_data.h"
#include "core/base/compress_util.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "core/ui/popup.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "data/tables/macro_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/summon_script.h"
#include "engine/base/number.h"
#include "engine/scene/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "heroes/hero_face.h"
#include "heroes/lineup/lineup_view.h"
#include "lobby/alarms/popup_alarm.h"
#include "lobby/ui_view_manager.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_main_view.h"
#include "modes/war_island/conquest/conquest_messages.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_right_panel.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/conquest/conquest_stage.h"
#include "modes/war_island/conquest/conquest_texts.h"
#include "modes/war_island/hub/fellowship_button.h"
#include "modes/war_island/hub/war_island_view.h"
#include "rewards/result/result_ui_manager.h"
#include "rules/battles.h"
#include "rules/errors.h"
#include "rules/raid_bosses.h"
#include "screen_test.h"
#include "server/account.h"
#include "server/play_test.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

struct ConquestTest : ScreenTest {
  static constexpr int gold = 100'000, fee = 2000;

  ConquestTest() {
    setWallClock([] { return Date(2026, 6, 8, 12); });  // a fixed time, so that no rival chats
    const Preparation fit = prepared::heroesAt(20, 10) + [](Account& account) { account.gold = gold; };
    logIn("Bea", fit);
    const std::string address = party.Adress;
    HttpAgent::SESSION.clear();  // Bea's session at the server persists
    enterLobby(fit);
    bea = std::make_unique<BareSocket>(address);
    EXPECT_TRUE(comes([this] { return bea->socket.isOpen(); }));
    beaSays("ConquestLogin", {{"nickname", "Bea"}});
    go("WarIsland/Button");
    go("ToConquest");
    EXPECT_TRUE(comes([this] { return party.isLoggedIn; }));
    app->frame();  // a search that began now would ask the server at once
  }
  ~ConquestTest() override {
    bea.reset();
    app.reset();
    FactoryManager::SetFactorMananger(nullptr);
  }

  // Polls the sockets without running frames, as a battle would go on meanwhile.
  static bool arrives(const std::function<bool()>& condition) {
    for (int i = 0; i < 20'000 && !condition(); ++i) {
      std::this_thread::sleep_for(1ms);
      WebSocket::pollAll();
    }
    return condition();
  }
  // Like `comes`, but slowly enough for requests that the client gives up after some seconds.
  bool comesInTime(const std::function<bool()>& condition) const {
    return arrives([&] { return condition() || (app->frame(), condition()); });
  }
  void beaSays(const std::string& message, WebSocketAgent::Body body = {}) {
    bea->heard.clear();
    bea->say(message, body);
    EXPECT_TRUE(arrives([&] { return bea->heard.find(message) != std::string::npos; })) << message;
  }
  void letBeaFight(int stage, const Log& battle, const std::string& damage = "") {
    beaSays("ConquestBattle", {{"stage", stage}});
    beaSays("ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(battle.text)}, {"damage", damage}});
  }
  void enterBy(const char* button) {
    go(button);
    go("YesButton", 0);
    ASSERT_TRUE(comes([this] { return party.isInRoom(); }));
    wait();
  }
  void joinBea() {
    beaSays("ConquestCreate", {{"rank", 0}, {"secret", false}});
    enterBy("SearchButton");
  }
  void waitForRoom() {
    ASSERT_TRUE(arrives([this] { return party.isInRoom(); }));
  }
  void getReady() {
    go("Member2", 0);
    ASSERT_TRUE(comes([this] { return party.isGameStartCounting; }));
  }
  void passAtServer(TimeSpan span) { seconds += toSeconds(span); }
  void play() {
    joinBea();
    getReady();
    wait(6.5f);
    passAtServer(6s);
    ASSERT_EQ(party.NowState, party.Game);
    // Waits for the state of the game. After that, the server sends nothing until it receives a message or
    // `passAtServer` is called.
    ASSERT_TRUE(arrives([this] { return conquest.ownEntry(); }));
  }
  // Conquers only the stages that open the way to the king, and the king's.
  void letBeaConquer() {
    letBeaConquer({3, 6, 9, 12, 14, 15, 16, 17});
    ASSERT_TRUE(arrives([this] { return conquest.result.has_value(); }));
  }
  void letBeaConquer(std::initializer_list<int> stages) {
    for (const int stage : stages) {
      passAtServer(120s);
      const bool isRaid = stage == 6 || stage == 17;
      letBeaFight(stage, Log::ofFiveHeroes().end(isRaid ? 1 : 0));
      EXPECT_THAT(bea->heard, HasSubstr("hasConquered\\\":true")) << stage;
    }
  }
  // Rowan wins a battle on another socket, without this client. Then that connection is lost.
  void winAndVanish() {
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
  void beginBattle() {
    const GameMaster& master = *GameMaster::Instance();
    go("StagePanel/Stage1");
    go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
    ASSERT_TRUE(comes([&] { return !master.isLoadingComplete; }));
    ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
  }
  void leave() {
    back();
    go("YesButton", 1.5f);
  }
  // Expects that the boss has `share` percent of its hit points on the loading panel and when it appears in the battle.
  // Then takes a quarter of its full hit points, and returns the percentage left.
  int strikeInBattle(int unit, int share) {
    const GameMaster& master = *GameMaster::Instance();
    EXPECT_TRUE(comes([&] { return !master.isLoadingComplete; }));
    wait(0.1f);
    EXPECT_THAT(textAt("SecondLineLabel"), HasSubstr(">" + std::to_string(share) + "%"));
    look("wounded-" + std::to_string(unit));
    EXPECT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
    const StageResourceManager& hub = *battle::hub();
    EXPECT_TRUE(app->runUntil([&] { return hub.gameTimeManager->IsBattleStart(); }, 60));
    const GameObject boss = hub.unitController->findUnit(unit);
    Units heroes, others;
    hub.unitController->GetBlueTeam(false, heroes);
    const auto strike = [&](const GameObject& enemy, int damage) {
      StageAnimationHandler::sendCommandDoDamageEvent(enemy, {.attacker = heroes.at(0), .damage = damage});
    };
    // Defeats the enemies that come before the boss.
    EXPECT_TRUE(app->runUntil(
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
    StageUnitStatus& status = *boss->get<StageUnitStatus>();
    EXPECT_NEAR(bossShareLeft(status.curHp, status.GetBaseHP()), share, 2);
    strike(boss, status.GetBaseHP() / 4);
    wait(0.1f);
    const int left = bossShareLeft(status.curHp, status.GetBaseHP());
    EXPECT_EQ(textAt("mobHP"), std::to_string(left) + "%");
    look("struck-" + std::to_string(unit));
    return left;
  }
  static void openOptions() { findPath("/UI/PopCanvas/Setting")->setActive(true); }
  static View nowView() { return UIViewManager::Instance()->NowView(); }

  ConquestPartyManager& party = *ConquestPartyManager::Instance();
  ConquestGameManager& conquest = *ConquestGameManager::Instance();
  UserData& user = *UserData::Instance();
  std::unique_ptr<BareSocket> bea;
};

}  // namespace

TEST_F(ConquestTest, GradeIsCheckedBeforeLineup) {
  EXPECT_NE(press("RankDown"), "") << "grade E is the lowest";
  go("RankUp");
  go("CreateButton");
  EXPECT_EQ(takeBoxText(), Lang::MSG("CONQUEST_JOIN_ERROR"));
  UserRecord::Instance()->TotalConquestRank = 1;
  go("SearchButton");
  EXPECT_EQ(takeBoxText(), Lang::MSG("CONQUEST_JOIN_ERROR2")) << "rank 20, but tech 10";
  back();
  go("ToConquest");
  EXPECT_EQ(party.rank, 0);
}

TEST_F(ConquestTest, InvitationShowsPrice) {
  party.Invite(0, "Bea");
  wait(1);
  ASSERT_TRUE(findFirst<PopupAlarm>());
  EXPECT_EQ(findFirst<PopupAlarm>()->DescText->text(), "Join the conquest? It costs " + toText(fee, "n0") + " gold.");
  look("invitation");
}

TEST_F(ConquestTest, InvitationWithWeakLineupIsRefused) {
  beaSays("ConquestCreate", {{"rank", 0}, {"secret", true}});
  beaSays("ConquestInvite", {{"nickname", "Rowan"}});
  // The server has finished Rowan's login by now, which also writes the account.
  Account weak = storedAccount();
  for (HeroInfo& hero : weak.hero_info) hero.r = 0;
  game->accounts.save("Rowan", weak);
  Net::WebSocket::ConquestInviteJoin::REQ("Bea");
  ASSERT_TRUE(comes([] { return bool(findFirst<PopupMessage>()); }));
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(codeOf(Error::IncompleteLineup)));
}

TEST_F(ConquestTest, DecidedBattleIsReportedBeforeJoining) {
  GameMaster& master = *GameMaster::Instance();
  master.SetSelectedStage(1);
  master.SceneToWorld(true);
  ASSERT_TRUE(comes([&] { return !master.isLoadingComplete; }));
  ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
  ASSERT_TRUE(app->runUntil([] { return battle::hub()->gameTimeManager->IsBattleStart(); }, 60));
  beaSays("ConquestCreate", {{"rank", 0}, {"secret", true}});
  beaSays("ConquestInvite", {{"nickname", "Rowan"}});
  ASSERT_TRUE(comes([] { return isShown("PopupAlarm(Clone)"); }));
  wait();
  go("PopupAlarm(Clone)/Okbutton");
  go("YesButton", 0);
  battle::play()->DefeatBlueTeam();  // before the server answers
  waitForRoom();
  EXPECT_TRUE(isInBattle()) << "its end takes its time";
  ASSERT_TRUE(app->runUntil([] { return UIViewManager::Instance() && nowView() == View::conquest_main; }, 60));
  EXPECT_FALSE(isInBattle());
}

TEST_F(ConquestTest, SearchEndsByCancelOrInvitation) {
  party.PartySearchStart(75);
  wait(0.6f);
  EXPECT_EQ(textAt("AverageTimeText"), "01:15");
  go("CancelSearch", 3);
  EXPECT_EQ(party.NowState, party.None);

  beaSays("ConquestCreate", {{"rank", 0}, {"secret", true}});
  beaSays("ConquestInvite", {{"nickname", "Rowan"}});
  party.PartySearchStart(2);
  openOptions();
  Net::WebSocket::ConquestInviteJoin::REQ("Bea");
  waitForRoom();  // without frames, as the search must not send its request meanwhile
  wait(3);
  EXPECT_FALSE(PopupManager::Instance()->isAnyOpen()) << "neither they nor the search hide the room";
  EXPECT_EQ(nowView(), View::conquest_main);
  EXPECT_TRUE(party.isInRoom());
  EXPECT_EQ(user.Gold, gold - fee);
}

TEST_F(ConquestTest, SearchSurvivesReconnect) {
  go("SearchButton");
  go("YesButton", 0);
  ASSERT_TRUE(comes([this] { return party.NowState == party.Search; }));
  party.CloseSocket();
  ASSERT_TRUE(arrives([] { return Nets::CONQUEST().IsClosed(); }));
  beaSays("ConquestCreate", {{"rank", 0}, {"secret", false}});
  party.ConnectSocket();
  ASSERT_TRUE(arrives([] { return Nets::CONQUEST().IsOpen(); }));
  setTimeScale(100);  // the next search is due in the frame that sends the login
  app->frame();
  setTimeScale(1);
  EXPECT_TRUE(comes([this] { return party.isInRoom(); }));
}

TEST_F(ConquestTest, RoomIsCreatedWhileConnecting) {
  party.CloseSocket();
  ASSERT_TRUE(comes([] { return Nets::CONQUEST().IsClosed(); }));
  party.ConnectSocket();
  party.OnClickCreate(0, true);
  EXPECT_TRUE(comesInTime([this] { return party.isInRoom(); }));
}

TEST_F(ConquestTest, InvitationWorksAfterReconnect) {
  beaSays("ConquestCreate", {{"rank", 0}, {"secret", true}});
  beaSays("ConquestInvite", {{"nickname", "Rowan"}});
  ASSERT_TRUE(comes([] { return isShown("PopupAlarm(Clone)"); }));
  wait();
  party.CloseSocket();
  ASSERT_TRUE(arrives([] { return Nets::CONQUEST().IsClosed(); }));
  go("PopupAlarm(Clone)/Okbutton", 0.1f);
  ASSERT_TRUE(arrives([] { return Nets::CONQUEST().IsOpen(); }));
  EXPECT_TRUE(comesInTime([this] { return party.isInRoom(); }));
}

TEST_F(ConquestTest, LostAnswerLeadsIntoPaidRoom) {
  // The request is still sent, but its answer isn't received any more.
  const auto loseAnswer = [this] {
    ASSERT_TRUE(comes([this] { return party.entry != ConquestPartyManager::Entry::None; }));
    party.CloseSocket();
  };
  const auto followBea = [&] {
    beaSays("ConquestInvite", {{"nickname", "Rowan"}});
    ASSERT_TRUE(comes([] { return isShown("PopupAlarm(Clone)"); }));
    wait();
    ASSERT_EQ(press("PopupAlarm(Clone)/Okbutton"), "");
    loseAnswer();
  };
  const auto expectRoom = [this] {
    ASSERT_TRUE(comes([this] { return party.isInRoom(); }));
    wait(2);
    EXPECT_EQ(nowView(), View::conquest_main);
    EXPECT_EQ(user.Gold, gold - fee);
    leave();
  };
  party.OnClickCreate(0, true);
  loseAnswer();
  expectRoom();
  beaSays("ConquestCreate", {{"rank", 0}, {"secret", true}});
  followBea();
  expectRoom();

  followBea();
  ASSERT_TRUE(arrives([this] { return bea->heard.find("true,false]") != std::string::npos; }));
  passAtServer(15s);
  ASSERT_TRUE(arrives([this] { return bea->heard.find("ConquestExit") != std::string::npos; }));
  ASSERT_TRUE(comes([] { return bool(findFirst<PopupMessage>()); }));
  EXPECT_EQ(takeBoxText(), Lang::MSG("CONQUEST_LINE_DOWN")) << "his place is gone";
  EXPECT_EQ(std::pair(user.Gold, stored().gold), std::pair(gold, gold));
}

TEST_F(ConquestTest, RoomOpensThoughLeavingWasLost) {
  joinBea();
  party.CloseSocket();
  party.ExitParty();
  party.ConnectSocket();
  party.OnClickCreate(0, true);
  EXPECT_TRUE(comesInTime([this] { return party.isInRoom(); }));
  EXPECT_TRUE(party.IsPartyMaster());
  EXPECT_EQ(takeBoxText(), "");
  EXPECT_EQ(user.Gold, gold - fee);
}

TEST_F(ConquestTest, RefusedSearchEnds) {
  party.rank = 1;  // the server refuses this grade as locked
  party.PartySearchStart(2);
  EXPECT_TRUE(comes([this] { return party.NowState == party.None; }));
  EXPECT_FALSE(isShown("ConquestPartySearchPopup"));
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(codeOf(Error::Locked)));
}

TEST_F(ConquestTest, RivalJoinsOnlyOpenRoom) {
  go("CreateButton");
  go("SecretSwitch");
  go("YesButton", 0);
  ASSERT_TRUE(comes([this] { return party.isInRoom(); }));
  wait();
  EXPECT_TRUE(isShown("Secret"));
  passAtServer(60s);
  go("SecretButton", 0);
  ASSERT_TRUE(comes([this] { return !party.isSecret; }));
  EXPECT_EQ(party.UserList.size(), 1u);

  passAtServer(10s);
  ASSERT_TRUE(comes([this] { return party.UserList.size() == 2; }));
  EXPECT_FALSE(party.isGameStartCounting);
  EXPECT_TRUE(isShown("Member3/IconBorder/IconPlus"));
  EXPECT_FALSE(isShown("Member4"));
  party.SendMacroChat(1);
  ASSERT_TRUE(comes([] { return isShown("Member1/MacroPanel"); }));
  passAtServer(2s);
  ASSERT_TRUE(comes([] { return isShown("Member2/MacroPanel"); })) << "an answer";
  EXPECT_EQ(textAt("Member2/MacroPanel"), MacroScript::GET(1)->desc) << "the greeting is returned";
  passAtServer(3s);
  ASSERT_TRUE(comes([this] { return party.UserList.size() == 3; }));
  passAtServer(15s);
  EXPECT_TRUE(comes([this] { return party.isGameStartCounting; }));
}

TEST_F(ConquestTest, OnlyMasterChangesRoomPrivacy) {
  const auto mayDecide = [] { return findShown("SecretButton")->get<Button>()->isUsable(); };
  joinBea();
  EXPECT_FALSE(mayDecide());
  party.UserList.resize(5);
  EXPECT_EQ(party.GetSameClanCount(), 0) << "players without a clan don't belong together";
  beaSays("ConquestMandate", {{"nickname", "Rowan"}});
  EXPECT_TRUE(comes(mayDecide));
}

TEST_F(ConquestTest, BanishedRivalIsReplaced) {
  enterBy("CreateButton");
  std::set<std::string> companions;
  for (std::size_t banished = 0; banished < 3; ++banished) {
    passAtServer(10s);
    ASSERT_TRUE(comes([this] { return party.UserList.size() == 2; }));
    const std::string rival = party.UserList[1].nickname;
    companions.insert(rival);
    EXPECT_GE(game->findPlayer(rival)->hero_info.front().t, 10) << "as the grade asks";
    Net::WebSocket::ConquestExile::REQ(rival);
    ASSERT_TRUE(comes([this] { return party.UserList.size() == 1; }));
  }
  EXPECT_EQ(companions.size(), 3u);
}

TEST_F(ConquestTest, UnreadyMemberLeavesWithRefund) {
  joinBea();
  wait(65);
  EXPECT_THAT(textAt("Member2/ReadyCount"), HasSubstr("00:5"));
  EXPECT_EQ(textAt("Member1/ReadyCount"), "");
  wait(56);
  EXPECT_EQ(takeBoxText(), Lang::MSG("CONQUEST_NO_READY_EXIT"));
  EXPECT_EQ(nowView(), View::WarIsland);
  EXPECT_TRUE(comes([this] { return user.Gold == gold; }));
}

TEST_F(ConquestTest, CountdownRunsOnlyWhileAllAreReady) {
  joinBea();
  go("Member3");
  ASSERT_TRUE(isShown("InviteNoClan"));
  getReady();
  EXPECT_FALSE(isShown("InviteNoClan")) << "it would cover the number";
  wait(2);
  party.OnReady("Rowan", false);
  wait(6);
  EXPECT_EQ(party.NowState, party.PartyIn);
  EXPECT_FALSE(isShown("StartCountingPanel"));

  party.OnReady("Rowan", true);
  wait(3);
  party.OnReady("Rowan", true);
  wait(13.2f);
  EXPECT_EQ(textAt("LimitTimeText"), "19:49") << "ten seconds after the first countdown";
}

TEST_F(ConquestTest, LeavingRoomViewKeepsWayBack) {
  joinBea();
  back();
  go("NoButton");
  back(1.5f);
  ASSERT_EQ(nowView(), View::WarIsland);
  EXPECT_TRUE(isShown("WayBack"));
  party.OnReady("Rowan", true);
  go("WayBack", 2);
  EXPECT_EQ(nowView(), View::conquest_main);
  EXPECT_TRUE(isShown("StartCountingPanel"));
  wait(5);
  EXPECT_EQ(party.NowState, party.Game);
}

TEST_F(ConquestTest, LeaveQuestionClosesWhenGameStartsOrEnds) {
  joinBea();
  back();
  EXPECT_TRUE(findFirst<PopupMessage>());
  Net::WebSocket::ConquestReady::REQ(true);
  ASSERT_TRUE(comes([this] { return party.NowState == party.Game; }));
  wait();
  EXPECT_EQ(takeBoxText(), "");

  findFirst<ConquestMainView>()->object().setActive(false);
  findFirst<ConquestMainView>(SceneObject::Search::All)->object().setActive(true);
  back();
  EXPECT_TRUE(findFirst<PopupMessage>());
  conquest.Finish({.game = {.stages = conquest.StageData}});
  wait();
  EXPECT_EQ(takeBoxText(), "");
  EXPECT_TRUE(isShown("LeaveButton"));

  conquest.ConquestStart();
  findFirst<ConquestMainView>()->OnClickActionPointPlus();
  EXPECT_TRUE(findFirst<PopupMessage>());
  conquest.Finish({.game = {.stages = conquest.StageData}});
  wait();
  EXPECT_EQ(takeBoxText(), "") << "nobody needs points any more";
}

TEST_F(ConquestTest, StartedGameKeepsFeeAndAdmitsNobody) {
  const std::string before = toJson<RecordInfo>(stored().record_info);
  play();
  conquest.AddRecord({1, true, "Rowan", Date::utcNow()});
  beaSays("ConquestInvite", {{"nickname", "Incunable"}});
  EXPECT_THAT(bea->heard, HasSubstr("\"63\"")) << "there is room, but they have set out";
  beaSays("ConquestMandate", {{"nickname", "Rowan"}});
  beaSays("ConquestExit");
  beaSays("ConquestJoin", {{"rank", 0}});
  EXPECT_THAT(bea->heard, testing::Not(HasSubstr("Rowan")));
  ASSERT_TRUE(comes([this] { return party.UserList.size() == 1; }));
  takeBoxText();

  UserRecord& record = *UserRecord::Instance();
  record.TotalConquest = 9;  // until the reply to ConquestExit corrects it
  leave();
  ASSERT_TRUE(comes([&] { return record.TotalConquest == 0; }));
  EXPECT_EQ(user.Gold, gold - fee);
  EXPECT_EQ(stored().gold, gold - fee);
  EXPECT_EQ(storedAccount().conquestStake, 0) << "the fee is spent";
  EXPECT_EQ(toJson<RecordInfo>(stored().record_info), before);
  EXPECT_EQ(conquest.LimitTime(), 0);
  Net::WebSocket::ConquestExit lateNews;
  lateNews.standing = Net::WebSocket::ConquestStanding{.q_p_f_e = 60};
  std::tie(lateNews.r_gold, lateNews.is_share) = std::pair(13'000, true);
  lateNews.Succeeded();
  EXPECT_EQ(RecordManager::Instance()->GetAllList().back().place, RecordTypes::Place::Conquest);
  app->frame();
  EXPECT_EQ(findFirst<WarIslandView>()->FellowshipCompetitionButton->LvText->text(), "0.60%");

  enterBy("CreateButton");
  EXPECT_EQ(findFirst<ConquestRightPanel>()->RecordScrollContent->childCount(), 0) << "those of the last party";
  conquest.ConquestStart();
  conquest.ConquestStart();
  app->runFor(10.2f);
  EXPECT_EQ(conquest.LimitTime(), 1189.5f) << "one clock";
  EXPECT_EQ(conquest.nextActionPoint(), 110);
}

TEST_F(ConquestTest, LeavingAfterTimeLimitKeepsReward) {
  play();
  for (const int stage : {1, 2, 3}) {
    beaSays("ConquestBattle", {{"stage", stage}});
    beaSays("ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(Log::ofFiveHeroes().end(0).text)}});
  }
  passAtServer(1100s);
  go("StagePanel/Stage5");
  go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
  ASSERT_TRUE(comes([] { return !GameMaster::Instance()->isLoadingComplete; }));
  passAtServer(100s);
  constexpr int goldOfAPoint = 500, pointsOfAStage = 4;
  const int points = conquest.Members.at(0).stars + 3 * pointsOfAStage;
  beaSays("ConquestExit");
  EXPECT_EQ(stored("Bea").gold, gold - fee + points * goldOfAPoint);
}

TEST_F(ConquestTest, MissedResultIsResentAndPaidOnce) {
  play();
  beaSays("ConquestBattle", {{"stage", 1}});
  beaSays("ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(Log::ofFiveHeroes().end(0).text)}});
  passAtServer(1200s);
  ASSERT_TRUE(comes([this] { return conquest.result.has_value(); }));
  conquest.result.reset();
  Nets::CONQUEST().Close();
  EXPECT_TRUE(comes([this] { return conquest.result.has_value(); }));

  const int paid = stored("Bea").gold;
  EXPECT_GT(paid, gold - fee);
  beaSays("ConquestLogin", {{"nickname", "Bea"}, {"awaits_result", true}});
  const std::string share = format("r_gold\\\":{0}", paid - gold + fee);
  EXPECT_TRUE(arrives([&] { return bea->heard.find(share) != std::string::npos; }));
  EXPECT_EQ(stored("Bea").gold, paid);
  EXPECT_EQ(storedAccount("Bea").conquestGold, 0) << "the next login pays nothing, either";
}

// Bea has won a battle and is striking a boss. Rowan hasn't fought.
TEST_F(ConquestTest, StoppedServerPaysLikeLeaving) {
  play();
  letBeaConquer({3});
  ASSERT_TRUE(comes([this] { return conquest.Members.at(0).stars > 0; }));
  constexpr int goldOfAPoint = 500;
  const int won = conquest.Members.at(0).stars * goldOfAPoint;
  beaSays("ConquestBattle", {{"stage", 6}});
  bea->say("ConquestDamage", {{"damage", std::to_string(splitPlaces(conquest.GetStageData(6)->named_hp).at(0) / 2)}});
  beaSays("ConquestMacroChat", {{"msg", "1"}});

  bea.reset();
  Nets::Reset();
  stopServer();
  startServer();
  logIn("Bea");
  logIn("Bea");
  const auto isPay = [](const MessageData& mail) { return mail.kind == int(RecordTypes::Place::Conquest); };
  ASSERT_EQ(std::ranges::count_if(storedAccount("Bea").mail, isPay), 1);
  EXPECT_GT(std::ranges::find_if(storedAccount("Bea").mail, isPay)->gold, won) << "the damage counts, too";
  EXPECT_EQ(stored("Bea").gold, gold - fee);
  EXPECT_EQ(stored("Bea").record_info.TotalConquest, 1);
  logIn("Rowan");
  EXPECT_EQ(std::ranges::count_if(storedAccount("Rowan").mail, isPay), 0);
  EXPECT_EQ(stored("Rowan").gold, gold);
}

TEST_F(ConquestTest, ReconnectAtEndGetsOneResult) {
  play();
  party.CloseSocket();
  BareSocket again(party.Adress);
  ASSERT_TRUE(arrives([&] { return again.socket.isOpen(); }));
  passAtServer(1200s);
  again.say("ConquestLogin", {{"nickname", "Rowan"}, {"awaits_result", true}});
  const std::string end = "ConquestResult";
  ASSERT_TRUE(arrives([&] { return again.heard.find(end) != std::string::npos; }));
  again.say("ConquestExit", {});
  ASSERT_TRUE(arrives([&] { return again.heard.find("ConquestExit") != std::string::npos; }));
  EXPECT_EQ(again.heard.find(end), again.heard.rfind(end));
}

TEST_F(ConquestTest, RestartedClientGetsShare) {
  play();
  winAndVanish();
  party.OutParty();
  logIn("Rowan");
  passAtServer(1200s);
  EXPECT_TRUE(comes([this] { return user.Gold > gold - fee; }));
  EXPECT_EQ(user.Gold, stored().gold);
}

TEST_F(ConquestTest, ResultWaitsOnMap) {
  play();
  winAndVanish();
  ASSERT_TRUE(comes([] { return Nets::CONQUEST().IsOpen(); }));
  back();
  go("NoButton");
  for (int page = 0; page < 3; ++page) back(2);  // leaves the map, the conquest's page and the island
  ASSERT_EQ(nowView(), View::main);
  passAtServer(1200s);
  ASSERT_TRUE(comes([this] { return conquest.result.has_value(); }));
  wait(2);
  EXPECT_FALSE(findFirst<PopupAlarm>());
  for (const char* button : {"WarIsland/Button", "ToConquest", "WayBack"}) go(button, 1.5f);
  EXPECT_TRUE(isShown("LeaveButton"));
}

TEST_F(ConquestTest, LostReplyCostsNothing) {
  play();
  const WebSocketAgent::Body report{{"battle_log", CompressUtil::Compression(Log::ofFiveHeroes().end(0).text)}};
  const auto pointsOfBea = [this] {
    return std::ranges::find(conquest.Members, "Bea", &ConquestGameData::Member::nickname)->action_point;
  };
  beaSays("ConquestBattle", {{"stage", 1}});
  ASSERT_TRUE(comes([&] { return pointsOfBea() == 2; }));
  beaSays("ConquestLogin", {{"nickname", "Bea"}, {"fights", false}});
  EXPECT_TRUE(comes([&] { return pointsOfBea() == 3; }));

  beaSays("ConquestBattle", {{"stage", 1}});
  beaSays("ConquestBattleEnd", report);
  passAtServer(1200s);
  ASSERT_TRUE(comes([this] { return conquest.result.has_value(); }));
  beaSays("ConquestBattleEnd", report);
  EXPECT_THAT(bea->heard, HasSubstr("won\\\":true"));
}

// Rowan's battle is fought on another socket, without this client.
TEST_F(ConquestTest, ReconnectedPlayerSeesStarsWonByOthers) {
  play();
  letBeaConquer({3});
  beaSays("ConquestBattle", {{"stage", 6}});
  party.CloseSocket();
  const int whole = splitPlaces(conquest.GetStageData(6)->named_hp).front();
  int starsAtFirst = 0;
  {
    BareSocket rowan(party.Adress);
    ASSERT_TRUE(arrives([&] { return rowan.socket.isOpen(); }));
    rowan.say("ConquestLogin", {{"nickname", "Rowan"}});
    rowan.say("ConquestBattle", {{"stage", 6}});
    rowan.say("ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(Log::ofFiveHeroes().text)},
                                    {"damage", std::to_string(whole / 2)}});
    const std::string name = "starsThere\\\":";
    ASSERT_TRUE(arrives([&] { return rowan.heard.find(name) != std::string::npos; }));
    starsAtFirst = std::atoi(rowan.heard.c_str() + rowan.heard.find(name) + name.size());
  }
  passAtServer(60s);
  beaSays("ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(Log::ofFiveHeroes().end(1).text)}});
  ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); }));
  EXPECT_GT(conquest.gain->starsThere, starsAtFirst);
}

TEST_F(ConquestTest, BanishedWhileOfflineGetsShareByMail) {
  play();
  winAndVanish();
  beaSays("ConquestExile", {{"nickname", "Rowan"}});
  EXPECT_EQ(stored().gold, gold - fee);
  ASSERT_FALSE(mail().empty());
  EXPECT_GT(mail().back().gold, 0);
}

TEST_F(ConquestTest, LineupStartsBattleOnlyFromMap) {
  const auto canStart = [] { return findFirst<LineupView>()->BattleStartButton->isUsable(); };
  play();
  go("StagePanel/Stage1");
  go("StageDetail/StartPanel/LineupButton");
  EXPECT_TRUE(canStart());
  conquest.OnConquestStop();
  findFirst<LineupView>()->OnClickBattleStart();
  EXPECT_EQ(takeBoxText(), Lang::MSG("CONQUEST_TIME_UP"));
  for (int i = 0; i < 2; ++i) back();  // returns to the stage, and then to the map
  leave();
  go("LineupButton");
  EXPECT_FALSE(canStart());
}

TEST_F(ConquestTest, StageShowsAllyAndTip) {
  play();
  go("StagePanel/Stage3");
  EXPECT_EQ(textAt("StageTip"), StageDataScript::GET(3)->Tip);
  look("ally");
  const Ref<CanvasGroup> enemies = findShown("StageDetail/StartPanel/EnemyLineupButton")->get<CanvasGroup>();
  EXPECT_FALSE(app->runUntil([&] { return enemies->alpha < 1; }, 2)) << "they blink as the time passes";
  back();
  go("StagePanel/Stage1");
  EXPECT_FALSE(isShown("StageTip"));
}

TEST_F(ConquestTest, MapKeepsOneSignalPerStage) {
  play();
  for (const char* signal : {"BattleSignalPanel/HelpSignal", "BattleSignal"}) {
    for (int press = 0; press < 2; ++press) go(signal);  // the second press changes nothing
    go("Stage3");
  }
  go("Stage2");
  EXPECT_TRUE(isShown("StageDetail"));
  back();
  EXPECT_TRUE(isShown("Stage3/HelpSignal"));
  EXPECT_FALSE(isShown("Stage3/AttackSignal"));
  EXPECT_FALSE(isShown("StageDetail"));

  bea->say("ConquestSignal", {{"stage", 2}, {"kind", 1}});
  ASSERT_TRUE(comes([] { return isShown("Stage2/AttackSignal"); }));
  EXPECT_EQ(textAt("Stage2/AttackSignal"), "1") << "her card";
  EXPECT_EQ(conquest.GetStageData(3)->signal_number, 2);
  EXPECT_FALSE(isShown("Stage3/Lock"));
  EXPECT_TRUE(isShown("Stage5/Lock"));
}

TEST_F(ConquestTest, ActionPointsCanBeBought) {
  play();
  findFirst<ConquestMainView>()->OnClickActionPointPlus();
  wait();
  EXPECT_EQ(textAt("Prices/Gold"), "20,000");
  go("YesButton");
  ASSERT_TRUE(comes([] { return textAt("ActionPointText") == "5/5"; }));
  EXPECT_EQ(user.Gold, gold - fee - 20000);
  EXPECT_EQ(stored().gold, user.Gold);
  findFirst<ConquestMainView>()->OnClickActionPointPlus();
  EXPECT_EQ(takeBoxText(), Lang::MSG("ACTION_POINT_FULL"));
}

TEST_F(ConquestTest, LateActionPointIsNotAwaited) {
  play();
  ConquestGameData late{.time = 58, .stages = conquest.StageData, .members = conquest.Members};
  for (ConquestGameData::Member& one : late.members) std::tie(one.action_point, one.next_point) = std::pair(0, 90);
  conquest.Update(late);
  EXPECT_EQ(textAt("SignalHint"), Lang::MSG("CONQUEST_NO_POINT_LATE"));
  EXPECT_EQ(textAt("NextPointText"), "");
  findFirst<ConquestMainView>()->OnClickActionPointPlus();
  EXPECT_EQ(takeBoxText(), Lang::MSG("ACTION_POINT_BUY_QUESTION"));
}

TEST_F(ConquestTest, StagesShowBossAndLostParts) {
  play();
  const std::map<int, int> stageBosses{{9, 9071}, {15, 9121}, {16, 300}, {17, raidBoss::overdue}};
  for (int id = 1; id <= ConquestScript::CONQUEST_STAGE_MAX(); ++id) {
    go("StagePanel/Stage" + std::to_string(id), 0.4f);
    look();
    const ConquestGameManager::Stage stage = conquest.GetSelectStageData();
    EXPECT_EQ(stage.named_id, stageBosses.contains(id) ? stageBosses.at(id) : raidBoss::rubout);
    EXPECT_THAT(splitPlaces(stage.named_hp), testing::AllOf(testing::SizeIs(9), testing::Contains(testing::Gt(0))));
    const ConquestScript& row = *ConquestScript::GET(id);
    if (row.stage_kind == ConquestScript::NAMED)
      EXPECT_EQ(conquest::iconOf(row), SummonScript::GET(stage.named_id)->GetButtonImage());
    back(0.1f);
  }

  std::vector<ConquestGameManager::Stage> stages = conquest.StageData;
  stages.at(5).named_hp = "1000,0,300,300,0,0,0,0,0";
  conquest.Update({.time = 900, .fury = 53, .stages = stages});
  EXPECT_EQ(textAt("SkeletonKingFuryText"), "53%");
  go("StagePanel/Stage6");
  EXPECT_THAT(textAt("BossWounds"), testing::EndsWith(": Shaving Hat"));
  back();
}

TEST_F(ConquestTest, SidePanelListsClanAndUnlocksBox) {
  joinBea();
  ClanData& clan = *ClanData::Instance();
  clan.state = ClanData::Join;
  for (const char* member : {"Cleo", "Bea", "Rowan", "Abe"}) clan.ConnectMember(member);
  go("Member3");
  EXPECT_FALSE(isShown("InviteNoClan") || isShown("InviteNobody"));
  std::vector<std::string> mates;
  const GameObject rows = findShown("InviteScrollContent");
  for (int row = 0; row < rows->childCount(); ++row) mates.push_back(rows->child(row)->name);
  EXPECT_THAT(mates, testing::ElementsAre("Abe", "Bea", "Cleo"));
  go("BoxTab");
  EXPECT_TRUE(isShown("BoxLock"));
  go("BoxButton");
  EXPECT_FALSE(isShown("BoxLock") || isShown("DropPopup"));
}

TEST_F(ConquestTest, MapStartsNoBattleAfterTimeLimit) {
  play();
  EXPECT_EQ(textAt("SignalHint"), Lang::MSG("CONQUEST_CHOOSE_STAGE"));
  conquest.OnConquestStop();
  EXPECT_EQ(textAt("SignalHint"), Lang::MSG("CONQUEST_TIME_UP"));
  go("StagePanel/Stage1");
  EXPECT_EQ(takeBoxText(), Lang::MSG("CONQUEST_TIME_UP"));
  EXPECT_FALSE(isShown("StageDetail"));
}

TEST_F(ConquestTest, MasterSeesPhrasesAndBanishesMembers) {
  enterBy("CreateButton");
  beaSays("ConquestJoin", {{"rank", 0}});
  beaSays("ConquestMacroChat", {{"msg", 7}});
  ASSERT_TRUE(comes([] { return isShown("Member2/MacroPanel"); }));
  EXPECT_EQ(textAt("Member2/MacroPanel"), MacroScript::GET(7)->desc);
  go("Member3");
  EXPECT_TRUE(isShown("InviteNoClan"));
  back();

  go("Member2");
  go("Banish");
  go("YesButton");
  EXPECT_TRUE(comes([this] { return party.UserList.size() == 1; }));
  EXPECT_FALSE(isShown("MemberInfoPanel"));
  EXPECT_EQ(stored("Bea").gold, gold);

  beaSays("ConquestJoin", {{"rank", 0}});
  EXPECT_THAT(bea->heard, testing::Not(HasSubstr("Rowan"))) << "the same room again";
  beaSays("ConquestCreate", {{"rank", 0}, {"secret", true}});
  beaSays("ConquestInvite", {{"nickname", "Rowan"}});
  EXPECT_THAT(bea->heard, HasSubstr("\"60\"")) << "who leads a party of their own";
}

TEST_F(ConquestTest, ShortBreakKeepsPlaceInRoom) {
  joinBea();
  Nets::CONQUEST().Close();
  ASSERT_TRUE(arrives([this] { return bea->heard.find("true,false]") != std::string::npos; }));
  ASSERT_TRUE(comes([] { return Nets::CONQUEST().IsOpen(); }));
  ASSERT_TRUE(
      arrives([this] { return bea->heard.find("true,true]", bea->heard.find("true,false]")) != std::string::npos; }));
  EXPECT_EQ(party.NowState, party.PartyIn);
  EXPECT_EQ(takeBoxText(), "");
  EXPECT_EQ(user.Gold, gold - fee);
}

TEST_F(ConquestTest, PartySetsOutWithoutLostMember) {
  joinBea();
  getReady();
  bea->socket.close();
  ASSERT_TRUE(arrives([this] { return party.member("Bea")->isBadConnect; }));
  EXPECT_TRUE(party.isGameStartCounting);
  passAtServer(6s);
  ASSERT_TRUE(comes([this] { return party.NowState == party.Game && conquest.ownEntry(); }));
  bea->socket.open();
  ASSERT_TRUE(arrives([this] { return bea->socket.isOpen(); }));
  beaSays("ConquestLogin", {{"nickname", "Bea"}});
  EXPECT_THAT(bea->heard, HasSubstr("\\\"game\\\":{"));
}

TEST_F(ConquestTest, FeeIsRefundedIfGameIsMissed) {
  joinBea();
  getReady();
  bea->socket.close();
  ASSERT_TRUE(arrives([this] { return party.member("Bea")->isBadConnect; }));
  passAtServer(6s);
  ASSERT_TRUE(comes([this] { return party.NowState == party.Game && conquest.ownEntry(); }));
  passAtServer(1200s);
  ASSERT_TRUE(comes([this] { return conquest.result.has_value(); }));
  EXPECT_EQ(stored("Bea").gold, gold - fee);
  for (int login = 0; login < 2; ++login) {
    logIn("Bea");
    EXPECT_EQ(std::pair(user.Gold, stored("Bea").gold), std::pair(gold, gold));
  }
  EXPECT_EQ(storedAccount("Rowan").conquestStake, 0) << "he was there";
}

TEST_F(ConquestTest, FeeIsRefundedIfRequestToLeaveWasLost) {
  joinBea();
  getReady();
  bea->socket.close();
  ASSERT_TRUE(arrives([this] { return party.member("Bea")->isBadConnect; }));
  passAtServer(6s);
  ASSERT_TRUE(comes([this] { return party.NowState == party.Game; }));
  bea->socket.open();
  ASSERT_TRUE(arrives([this] { return bea->socket.isOpen(); }));
  beaSays("ConquestLogin", {{"nickname", "Bea"}, {"leaves", true}});
  beaSays("ConquestExit");
  EXPECT_EQ(stored("Bea").gold, gold);
}

TEST_F(ConquestTest, LostRepliesKeepGoldRight) {
  // Rowan's requests come from another socket, so that this client misses the replies.
  const auto missReplyTo = [this](const char* request, const char* reply) {
    party.CloseSocket();
    BareSocket rowan(party.Adress);
    ASSERT_TRUE(arrives([&] { return rowan.socket.isOpen(); }));
    rowan.say("ConquestLogin", {{"nickname", "Rowan"}});
    rowan.say(request, {});
    ASSERT_TRUE(arrives([&] { return rowan.heard.find(reply) != std::string::npos; }));
  };
  joinBea();
  missReplyTo("ConquestExit", "r_gold\\\":2000");
  ASSERT_TRUE(comes([this] { return !party.isInRoom(); }));
  EXPECT_EQ(user.Gold, gold);
  takeBoxText();
  wait(2);

  enterBy("SearchButton");
  party.CloseSocket();
  ASSERT_TRUE(arrives([] { return Nets::CONQUEST().IsClosed(); }));
  party.ExitParty();  // the request is lost
  EXPECT_TRUE(comes([this] { return user.Gold == gold; }));
  EXPECT_FALSE(party.isInRoom());
  wait(2);

  enterBy("SearchButton");
  getReady();
  passAtServer(6s);
  ASSERT_TRUE(comes([this] { return conquest.ownEntry() != nullptr; }));
  missReplyTo("ConquestActionPoint", "c_gold\\\":20000");
  EXPECT_TRUE(comes([this] { return user.Gold == gold - fee - 20'000; }));
  EXPECT_EQ(stored().gold, user.Gold);
}

TEST_F(ConquestTest, LostConnectionLeavesRoomWithRefund) {
  joinBea();
  bea->heard.clear();
  Nets::CONQUEST().Close();
  ASSERT_TRUE(arrives([this] { return bea->heard.find("true,false]") != std::string::npos; }));
  passAtServer(15s);
  ASSERT_TRUE(arrives([this] { return bea->heard.find("ConquestExit") != std::string::npos; }));
  ASSERT_TRUE(comes([this] { return !party.isInRoom(); }));
  EXPECT_EQ(takeBoxText(), Lang::MSG("CONQUEST_CONNECTION_LOST"));
  EXPECT_EQ(nowView(), View::WarIsland);
  EXPECT_EQ(user.Gold, gold);
  EXPECT_EQ(stored().gold, gold);
}

TEST_F(ConquestTest, BanishedWhileOfflineLearnsReason) {
  joinBea();
  Nets::CONQUEST().Close();
  beaSays("ConquestExile", {{"nickname", "Rowan"}});
  ASSERT_TRUE(comes([this] { return !party.isInRoom(); }));
  EXPECT_EQ(takeBoxText(), Lang::MSG("CONQUEST_BANISH_OK"));
  EXPECT_EQ(user.Gold, gold);
}

TEST_F(ConquestTest, RestartedClientRejoinsGame) {
  play();
  Nets::CONQUEST().Close();
  party.OutParty();  // as after a restart: the client knows of no party
  ASSERT_TRUE(comes([] { return isShown("WayBack"); }));
  EXPECT_FALSE(isShown("WaysIn"));
  wait(2);  // until the page is fully shown
  go("WayBack", 1.5f);
  EXPECT_EQ(nowView(), View::conquest_main);
  EXPECT_TRUE(isShown("StagePanel"));

  Nets::CONQUEST().Close();
  party.OutParty();
  wait(2);
  back(2);
  back(2);
  ASSERT_EQ(nowView(), View::main);
  party.onLogin(party.Adress, true);
  EXPECT_TRUE(comes([this] { return party.NowState == party.Game; }));
}

// Rowan fights one battle; Bea only sends the reports of hers.
TEST_F(ConquestTest, InterruptedBattleStillCountsForVictory) {
  play();
  prepareAccount("Bea", [](Account& account) { account.record_info.TotalConquestRank = 2; });
  beginBattle();
  Nets::CONQUEST().Close();
  const auto& news = bea->heard;
  ASSERT_TRUE(comes([&] { return news.find("true,false]") != std::string::npos; })) << "she sees him away";
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
  ASSERT_TRUE(comes([this] { return conquest.GetStageData(1)->progress == 5; })) << "the report came after all";
  EXPECT_EQ(party.NowState, party.Game);

  letBeaConquer();
  EXPECT_EQ(conquest.Records.size(), 9u) << "though all ended in the same second";
  EXPECT_TRUE(conquest.result->won);
  EXPECT_GT(conquest.result->gold, 0);
  EXPECT_TRUE(ModScript::GET(conquest.result->mod));
  const RecordTypes::GetInfo& received = RecordManager::Instance()->GetAllList().back();
  EXPECT_EQ(received.place, RecordTypes::Place::Conquest);
  EXPECT_EQ(received.itemInfo.size(), 2u);
  EXPECT_EQ(user.Gold, gold - fee + conquest.result->gold);
  EXPECT_EQ(stored().gold, user.Gold);
  const UserRecord& record = *UserRecord::Instance();
  EXPECT_EQ((std::array{record.TotalConquest, record.TotalConquestWin, record.TotalConquestRank}),
            (std::array{1, 1, 1}));
  const RecordInfo& ofBea = stored("Bea").record_info;
  EXPECT_EQ(ofBea.TotalConquestRank, 2) << "a lower grade opens no further one";
  EXPECT_EQ((std::pair{ofBea.TotalConquest, ofBea.TotalConquestWin}), (std::pair{8, 8})) << "battles, not games";
  const auto ofMaren = std::ranges::find(storedAccount("Bea").tallies, 1, &Account::Tally::hero);
  ASSERT_NE(ofMaren, storedAccount("Bea").tallies.end());
  EXPECT_EQ((std::array<int, 3>{ofMaren->kind, ofMaren->plays, ofMaren->wins}), (std::array<int, 3>{5, 8, 8}));
}

TEST_F(ConquestTest, BossHitPointsMatchPageAndBattle) {
  back();
  const int whole = int(StageUnitScript::GET(raidBoss::overdue)->GetSuperMonsterHP(1));
  const std::string wounds = joinIds({whole / 5 * 2, 30'000, 30'000, 30'000});
  prepareAccount("Rowan", [&](Account& account) {
    std::tie(account.record_info.SummonID, account.record_info.SummonRank) = std::pair(raidBoss::overdue, 1);
    account.record_info.SummonHP = wounds;
  });
  UserRecord::Instance()->UpdateSummon(raidBoss::overdue, 0, 1, wounds);
  go("ToSummon");
  EXPECT_THAT(textAt("SummonText"), HasSubstr(">40%"));
  go("BattleButton");
  const int leftOfRaid = strikeInBattle(raidBoss::overdue, 40);
  battle::hub()->gameTimeManager->SetTimeLimit(0);
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 60));
  GameMaster::Instance()->ToWarIslandSelection();
  ASSERT_TRUE(app->runUntil([] { return isShown("ToSummon") && GameMaster::Instance()->isLoadingComplete; }, 60));
  wait(2);
  go("ToSummon");
  EXPECT_THAT(textAt("SummonText"), HasSubstr(">" + std::to_string(leftOfRaid) + "%"));
  back();
  go("ToConquest");

  play();
  for (const int id : {3, 6, 9, 12, 14, 15, 16, 17}) {
    SCOPED_TRACE(id);
    if (id == 9 || id == 16) beaSays("ConquestActionPoint");
    const ConquestGameManager::Stage stage = *conquest.GetStageData(id);
    if (ConquestScript::GET(id)->isBossStage()) {
      letBeaFight(id, Log::ofFiveHeroes(), std::to_string(splitPlaces(stage.named_hp).front() / 5 * 3));
      ASSERT_TRUE(arrives([&] { return conquest.GetStageData(id)->bossShare() == 40; }));
      wait();
      go("StagePanel/Stage" + std::to_string(id));
      EXPECT_EQ(textAt("BossHp"), "40%");
      go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
      const int left = strikeInBattle(stage.named_id, 40);
      EXPECT_LT(left, 20);
      battle::hub()->battleManager->ClickQuestionExitButton();
      go("YesButton", 0);
      ASSERT_TRUE(comes([] { return isShown("StagePanel") && GameMaster::Instance()->isLoadingComplete; }));
      ASSERT_TRUE(comes([&] { return conquest.GetStageData(id)->bossShare() < 40; }));
      wait(2);
      go("StagePanel/Stage" + std::to_string(id));
      EXPECT_NEAR(parseInt(textAt("BossHp").substr(0, 2)).value_or(0), left, 1);
      back();
    }
    passAtServer(80s);
    letBeaFight(id, Log::ofFiveHeroes().end(id == 6 || id == 17 ? 1 : 0));
  }
  EXPECT_TRUE(comes([this] { return conquest.result.has_value(); }));
}

TEST_F(ConquestTest, PartlyWonStageShowsProgressAndFighters) {
  play();
  beginBattle();
  const StageResourceManager& hub = *battle::hub();
  ASSERT_TRUE(app->runUntil([&] { return hub.gameTimeManager->IsBattleStart(); }, 60));
  Units heroes;
  hub.unitController->GetBlueTeam(false, heroes);
  for (const std::size_t fallen : {0u, 1u})
    StageAnimationHandler::sendCommandDoDamageEvent(heroes.at(fallen), {.attacker = heroes[2], .damage = 1'000'000});
  beaSays("ConquestBattle", {{"stage", 2}});
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
  ASSERT_TRUE(comes([] { return textAt("PartyGain/Words/Title") == Lang::MSG("CONQUEST_GAIN_UNFINISHED"); }));
  wait();
  look("won-in-part");
  const auto says = [](const char* key) { return textAt("PartyGain/Words/Desc").starts_with(Lang::MSG(key)); };
  EXPECT_TRUE(says("CONQUEST_GAIN_PART"));
  beaSays("ConquestBattleEnd", {{"battle_log", ""}});
  beaSays("ConquestBattle", {{"stage", 1}});
  EXPECT_TRUE(comes([&] { return says("CONQUEST_GAIN_SHARED"); }));
  beaSays("ConquestBattleEnd", {{"battle_log", ""}});
  EXPECT_TRUE(comes([&] { return says("CONQUEST_GAIN_PART"); })) << "nobody else fights there any more";
  const std::string appeal = Lang::MSG("CONQUEST_GAIN_REST");
  EXPECT_THAT(textAt("PartyGain/Words/Desc"), HasSubstr(appeal));
  conquest.OnConquestStop();
  EXPECT_THAT(textAt("PartyGain/Words/Desc"), testing::Not(HasSubstr(appeal))) << "the time is up";
  beaSays("ConquestBattle", {{"stage", 2}});
  go("exitButton", 0);
  ASSERT_TRUE(comes([] { return isShown("StagePanel") && GameMaster::Instance()->isLoadingComplete; }));
  EXPECT_EQ(textAt("Stage1/HowFar"), "3/5");
  EXPECT_EQ(textAt("Stage2/Players/Player1/Number"), "1");
  look("map-of-a-begun-stage");
}

TEST_F(ConquestTest, FriendsFightBossInBattlesOfTheirOwn) {
  play();
  letBeaConquer({3});
  wait();
  go("StagePanel/Stage6");
  go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
  const int left = strikeInBattle(raidBoss::rubout, 100);
  EXPECT_NEAR(left, 75, 1);
  const StageUnitStatus& boss = *battle::units()->findUnit(raidBoss::rubout)->get<StageUnitStatus>();
  passAtServer(60s);
  letBeaFight(6, Log::ofFiveHeroes(), std::to_string(splitPlaces(conquest.GetStageData(6)->named_hp).front() / 2));
  ASSERT_TRUE(arrives([this] { return conquest.GetStageData(6)->bossShare() == 50; }));
  wait(2);
  EXPECT_GE(bossShareLeft(boss.curHp, boss.GetBaseHP()), left - 10);
  letBeaConquer({6});
  ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); }));
  EXPECT_FALSE(boss.isDie());
  EXPECT_TRUE(conquest.gain->won && conquest.gain->hasConquered);
  EXPECT_GT(conquest.gain->stars, 0);
}

TEST_F(ConquestTest, ChatButtonOpensWorldChat) {
  play();
  beginBattle();
  wait(3);
  go("Left/Chat");
  EXPECT_TRUE(isShown("ChattingPopupPanel"));
}

// UIDataManager still holds the log of an earlier battle, which must not be reported again.
TEST_F(ConquestTest, LeavingBattleCountsAsDefeat) {
  play();
  UIDataManager::Instance()->battleLog = Log::ofFiveHeroes().end(0).text;
  beginBattle();
  wait(3);
  back();
  EXPECT_EQ(takeBoxText(), "") << "here the key doesn't lead out of the battle";
  TutorialManager::Instance()->isPause = true;
  back();
  EXPECT_FALSE(findObject("GameEnd(Clone)")) << "nor out of the game";
  TutorialManager::Instance()->isPause = false;
  battle::hub()->battleManager->ClickQuestionExitButton();
  go("YesButton", 0);
  ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); }));
  EXPECT_EQ(std::pair(conquest.gain->won, conquest.GetStageData(1)->progress), std::pair(false, 0));
  EXPECT_EQ(conquest.Records.size(), 1u);
}

TEST_F(ConquestTest, BattleAfterKingsFallIsTooLate) {
  play();
  beginBattle();
  letBeaConquer();
  battle::hub()->gameTimeManager->SetTimeLimit(0);
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
  EXPECT_TRUE(comes([] { return textAt("PartyGain/Words/Desc") == Lang::MSG("CONQUEST_GAIN_REFUSED"); }));
  wait(3);
  EXPECT_TRUE(isShown("unitPanel")) << "no advice for whose party has won";
  look("too-late");
}

TEST_F(ConquestTest, BattleDuringKingsFallIsNoDefeat) {
  play();
  letBeaConquer({3, 6, 9, 12, 14, 15, 16});
  beginBattle();
  letBeaConquer({17});
  ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); })) << "the report was in time";
  battle::hub()->gameTimeManager->SetTimeLimit(0);
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
  wait(1);
  look("after-the-kings-fall");
  EXPECT_EQ(textAt("PartyGain/Words/Desc"), Lang::MSG("CONQUEST_GAIN_REFUSED"));
  EXPECT_FALSE(isShown("resultDefeatEffect"));
  EXPECT_FALSE(battle::hub()->ResultUIManager->toGuideButton->active()) << "nobody needs advice";

  for (const int battles : {0, 1}) {
    for (ConquestGameData::Member& one : conquest.Members) one.battles = battles;
    conquest.OnReported({.stage = 17, .isVoid = true});  // the king fell before this battle was reported
    EXPECT_EQ(textAt("PartyGain/Words/Desc"), Lang::MSG(battles ? "CONQUEST_GAIN_KING" : "CONQUEST_END_NO_SHARE"));
  }
}

TEST_F(ConquestTest, BattleCountsThoughKingFellDuringLostConnection) {
  play();
  letBeaConquer({3, 6, 9, 12, 14, 15, 16});
  wait();
  go("StagePanel/Stage17");
  go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
  strikeInBattle(raidBoss::overdue, 100);
  wait(2);  // until the damage is reported
  Nets::CONQUEST().Close();
  ASSERT_TRUE(arrives([this] { return bea->heard.find("true,false]") != std::string::npos; }));
  letBeaConquer({17});
  awaitServersClock();
  battle::hub()->gameTimeManager->SetTimeLimit(0);
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
  ASSERT_TRUE(comes([this] { return conquest.result && (conquest.gain || conquest.isRefused); }));
  wait(1);
  look("counted-after-the-kings-fall");
  EXPECT_THAT(textAt("PartyGain/Words/Desc"), HasSubstr(Lang::MSG("CONQUEST_GAIN_KING")));
  EXPECT_GT(conquest.gain->stars, 0);
}

TEST_F(ConquestTest, BattleCountsThoughItEndsBeforeTheLogin) {
  play();
  beginBattle();
  party.CloseSocket();
  party.ConnectSocket();
  ASSERT_TRUE(arrives([] { return Nets::CONQUEST().IsOpen(); }));
  conquest.ReportBattle();  // the next frame sends the login
  ASSERT_TRUE(comes([this] { return conquest.gain || conquest.isRefused; }));
  EXPECT_FALSE(conquest.isRefused);
}

TEST_F(ConquestTest, LateBattleReplyReturnsActionPoint) {
  play();
  GameMaster& master = *GameMaster::Instance();
  const auto load = [&] {
    ASSERT_TRUE(comes([&] { return !master.isLoadingComplete; }));
    ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
    wait(3);
  };
  master.SetSelectedStage(1);
  master.SceneToWorld(true);
  load();
  Net::WebSocket::ConquestBattle::REQ(1);  // requested on the map, but the reply comes only now
  ASSERT_TRUE(comes([this] { return bea->heard.find("action_point\\\":2") != std::string::npos; })) << "it has begun";
  EXPECT_TRUE(comes([this] { return conquest.ActionPoint() == conquest::firstActionPoints; }));
  EXPECT_EQ(master.LoadedScene, GameMaster::STAGE);
  EXPECT_FALSE(conquest.hasBattle());
}

TEST_F(ConquestTest, SlowReplyStartsBattle) {
  play();
  conquest.SelectStageId = 1;
  game->database.transact([this] {  // the server waits meanwhile
    conquest.AskForBattle();
    app->runFor(30);
  });
  EXPECT_TRUE(comes([] { return !GameMaster::Instance()->isLoadingComplete; }));
  EXPECT_FALSE(findFirst<PopupMessage>());
}

TEST_F(ConquestTest, RepeatedBattleRequestCostsOnePoint) {
  play();
  conquest.SelectStageId = 1;
  for (int press = 0; press < 2; ++press) conquest.AskForBattle();
  const GameMaster& master = *GameMaster::Instance();
  ASSERT_TRUE(arrives([&] { return !master.isLoadingComplete; }));
  ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
  beaSays("ConquestMacroChat", {{"msg", "1"}});  // so that both requests are answered
  EXPECT_EQ(conquest.ActionPoint(), conquest::firstActionPoints - 1);
  EXPECT_TRUE(conquest.hasBattle());
}

TEST_F(ConquestTest, BanishedWhileLoadingLeavesBattle) {
  const GameMaster& master = *GameMaster::Instance();
  play();
  go("StagePanel/Stage1");
  go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
  ASSERT_TRUE(comes([&] { return !master.isLoadingComplete; }));
  bea->say("ConquestExile", {{"nickname", "Rowan"}});
  ASSERT_TRUE(comes([this] { return party.NowState == party.None; }));
  ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
  wait();
  ASSERT_TRUE(findFirst<PopupMessage>());
  EXPECT_THAT(findFirst<PopupMessage>()->Desc->text(), HasSubstr(Lang::MSG("CONQUEST_BANISH_OK")));
  go("OkButton", 0);
  ASSERT_TRUE(app->runUntil([&] { return master.LoadedScene == GameMaster::UIFLOW && master.isLoadingComplete; }, 60));
  wait(2);
  EXPECT_EQ(nowView(), View::WarIsland);
}

TEST_F(ConquestTest, LostStageCanBeRetriedUntilConquered) {
  const auto lose = [this] {
    battle::hub()->gameTimeManager->SetTimeLimit(0);
    ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
    ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); }));
    wait();  // until the page is fully shown
  };
  play();
  beginBattle();
  lose();
  wait(1);  // until the button has faded in
  look("may-try-again");
  const int points = conquest.ActionPoint();
  go("startButton", 0);
  ASSERT_TRUE(comes([] { return !GameMaster::Instance()->isLoadingComplete; }));
  ASSERT_TRUE(app->runUntil([] { return GameMaster::Instance()->isLoadingComplete; }, 60));
  EXPECT_EQ(conquest.SelectStageId, 1);
  EXPECT_TRUE(comes([&] { return conquest.ActionPoint() == points - 1; }));
  lose();
  const auto mayTryAgain = [] { return findShown("startButton")->get<Button>()->isUsable(); };
  const std::string words = textAt("startButton");
  EXPECT_TRUE(mayTryAgain());
  letBeaConquer({1});
  ASSERT_TRUE(comes([&] { return !mayTryAgain(); }));
  EXPECT_EQ(textAt("startButton"), words) << "no button turns into another";
  look("may-not-try-again");
  go("exitButton", 0);
  EXPECT_TRUE(comes([] { return isShown("StagePanel"); }));
}

TEST_F(ConquestTest, DefeatStaysWhenFriendConquersLater) {
  play();
  beginBattle();
  battle::hub()->gameTimeManager->SetTimeLimit(0);
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
  ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); }));
  const int points = conquest.ActionPoint();
  beaSays("ConquestBattle", {{"stage", 1}});
  passAtServer(45s);
  beaSays("ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(Log::ofFiveHeroes().end(0).text)}});
  ASSERT_TRUE(comes([this] { return conquest.GetStageData(1)->progress == 5; }));
  battle::hub()->ResultUIManager->GoAdvicePanel();
  wait(1);
  battle::hub()->ResultUIManager->GoUnitPanel();
  wait(1);
  EXPECT_EQ(conquest.ActionPoint(), points);
  EXPECT_EQ(textAt("PartyGain/Words/Desc"), Lang::MSG("CONQUEST_GAIN_SINCE"));
  EXPECT_TRUE(battle::hub()->ResultUIManager->toGuideButton->active()) << "it is still a defeat";
}

TEST_F(ConquestTest, ConqueredStageReturnsActionPoint) {
  play();
  beginBattle();
  beaSays("ConquestBattle", {{"stage", 1}});
  passAtServer(60s);
  beaSays("ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(Log::ofFiveHeroes().end(0).text)}});
  ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); }));
  EXPECT_TRUE(conquest.gain->isVoid);
  EXPECT_EQ(conquest.ActionPoint(), conquest::firstActionPoints);
  const std::string whole = "stars\\\":10,\\\"hasDoneMission";
  EXPECT_TRUE(arrives([&] { return bea->heard.find(whole) != std::string::npos; })) << "nothing is kept for him";
}

TEST_F(ConquestTest, KingsFallDuringBattleLeadsToResult) {
  play();
  beginBattle();
  letBeaConquer();
  wait(3);
  battle::hub()->battleManager->ClickExitButton();
  EXPECT_TRUE(comes([] { return isShown("LeaveButton"); }));
}

TEST_F(ConquestTest, RepeatedJoinShowsNoError) {
  beaSays("ConquestCreate", {{"rank", 0}, {"secret", false}});
  for (int i = 0; i < 2; ++i) Net::WebSocket::ConquestJoin::REQ(0);
  waitForRoom();
  wait();
  getReady();
  EXPECT_FALSE(findFirst<PopupMessage>());
}

TEST_F(ConquestTest, MapIsUsableAfterRefusedBattle) {
  play();
  conquest.SelectStageId = 17;  // the stage is still locked
  conquest.AskForBattle();
  ASSERT_TRUE(comes([] { return bool(findFirst<PopupMessage>()); }));
  EXPECT_EQ(takeBoxText(), Lang::MSG("ERROR_18"));
  go("StagePanel/Stage1");
  EXPECT_TRUE(isShown("StageDetail"));
}

TEST_F(ConquestTest, MemberWithInvalidDataIsShown) {
  joinBea();
  party.ChangeRoomData({0,
                        false,
                        "Rowan",
                        {"Rowan", "<size=90>Eve"},
                        {"", "<size=90>"},
                        {{}, {99999, 1}},
                        {{}, {0, 0, 99999}},
                        {0, 7},
                        {false, false},
                        {true, false}});
  EXPECT_TRUE(isShown("Member2/IconBorder/IconError"));
  go("Member2");
  look("strange-member");
  const auto face = [](const char* path) { return findShown(path)->get<Image>()->sprite(); };
  EXPECT_EQ(face("Faces/Face1"), HeroFace::GET_FACE_SPRITE("maren"));
  for (const char* empty : {"Faces/Face0", "Faces/Face2", "Faces/Face4"})
    EXPECT_EQ(face(empty), HeroFace::GET_FACE_SPRITE(""));
}

TEST_F(ConquestTest, BanishedInBattleReturnsToIsland) {
  GameMaster& master = *GameMaster::Instance();
  const auto load = [&] {
    ASSERT_TRUE(comes([&] { return !master.isLoadingComplete; }));
    ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
    wait(3);
  };
  play();
  go("StagePanel/Stage1");
  go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
  load();
  beaSays("ConquestExile", {{"nickname", "Rowan"}});
  ASSERT_TRUE(comes([this] { return !party.isInRoom(); }));
  EXPECT_EQ(findFirst<PopupMessage>()->Desc->text(), Lang::MSG("CONQUEST_BANISH_OK"));
  go("OkButton", 0);
  load();
  EXPECT_EQ(nowView(), View::WarIsland);

  master.SceneToConquest();
  load();
  beaSays("ConquestExit");
  beaSays("ConquestCreate", {{"rank", 0}, {"secret", true}});
  beaSays("ConquestInvite", {{"nickname", "Rowan"}});
  ASSERT_TRUE(comes([] { return isShown("PopupAlarm(Clone)"); }));
  wait();
  EXPECT_EQ(findFirst<PopupAlarm>()->DescText->text(), "Join the conquest? It costs 2,000 gold.");
  go("PopupAlarm(Clone)/Okbutton");
  go("YesButton", 0);
  load();
  EXPECT_EQ(nowView(), View::conquest_main);
  EXPECT_TRUE(isShown("Member2/IconReady"));
}
