// The conquest after a lost connection, and after a restart of the client or the server.
#include "conquest_test.h"
#include "core/base/compress_util.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "data/records/record_manager.h"
#include "engine/base/format.h"
#include "engine/scene/clock.h"
#include "lobby/alarms/popup_alarm.h"

using namespace engine;
using namespace std::chrono_literals;
using testing::HasSubstr;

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
