// The world chat, the clan chat and the conquest, from the client's web socket through the server to that of a second
// player, Bea.
#include <gmock/gmock.h>

#include "bare_socket.h"
#include "battle/commands/battle_log_message.h"
#include "community/chat/chat_messages.h"
#include "community/chat/chatting_popup_manager.h"
#include "community/clan/clan_data.h"
#include "community/clan/clan_requests.h"
#include "core/tables/lang.h"
#include "data/tables/macro_script.h"
#include "engine/net_fixture.h"
#include "lobby/alarms/popup_alarm.h"
#include "login/account_requests.h"
#include "modes/war_island/conquest/conquest_messages.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "net/web_socket_handler.h"
#include "online_test.h"
#include "server/account.h"
#include "server/community/clans.h"
#include "server/community/socket_server.h"

using namespace engine;
using namespace Net::WebSocket;
using testing::HasSubstr;

namespace {

struct SocketsTest : OnlineTest {
  using Other = BareSocket;

  SocketsTest() {
    setWallClock([now = Date::utcNow()] { return now; });  // so that no rival writes in a chat
    const Preparation rich = prepared::heroesAt(70, 70) + [](PlayerState& account) {
      account.gold = 10'000;
      account.record_info.TotalConquestRank = 5;
    };
    logIn("Bea", rich);
    beasChat = chat.chatAddress;
    beasConquest = party.Adress;
    HttpAgent::SESSION.clear();  // a key exchange with the old cookie would end Bea's session
    logIn("Rowan", rich);
  }

  std::unique_ptr<Other> connect(const std::string& address, const char* entry, const std::string& name = "Bea") {
    auto other = std::make_unique<Other>(address);
    EXPECT_TRUE(comes([&] { return other->socket.isOpen(); }));
    other->say(entry, {{"nickname", name}});
    EXPECT_TRUE(hears(*other, entry));
    return other;
  }
  bool hears(Other& other, const std::string& words) {
    return comes([&] { return other.heard.find(words) != other.heard.npos; });
  }
  // Waits for the echo of a message, which shows that everything sent before it has been answered.
  void enterWorldChat() {
    ASSERT_TRUE(comes(Nets::IsOpenGameChatting));
    app->frame();
    NormalChat::REQ("Hello");
    ASSERT_TRUE(comes([this] { return !chat.AllChatDataList.empty() && !chat.AllChatDataList.back().isRecent; }));
  }
  void enterConquest() {
    party.ConnectSocket();
    ASSERT_TRUE(comes([this] { return party.isLoggedIn; }));
  }
  bool partyIs(const std::string& members) {
    return comes([&] {
      std::string names;
      for (const auto& member : party.UserList) names += member.nickname + (member.isReady ? "! " : " ");
      return names == members;
    });
  }
  bool warns(int code) {
    return comes([] { return bool(findFirst<PopupMessage>()); }) && takeBoxText() == Lang::ERROR_MSG(code);
  }

  ChattingPopupManager& chat = *ChattingPopupManager::Instance();
  ClanData& clan = *ClanData::Instance();
  ConquestPartyManager& party = *ConquestPartyManager::Instance();
  UserData& user = *UserData::Instance();
  std::string beasChat, beasConquest;  // from Bea's login
};

}  // namespace

TEST_F(SocketsTest, WebSocketTestOpensWorldChat) {
  Nets::ResetGameChatting();
  create("Chat")->add(*findClass("WebSocketTest"));
  EXPECT_TRUE(comes(Nets::IsOpenGameChatting));
}

TEST(WebSocketAgent, FrameFormat) {
  EXPECT_EQ(WebSocketAgent::Frame("Some", {{"msg", "\"hi\""}, {"rank", 2}, {"ready", true}}),
            R"({"C":{"msg":"\"hi\"","rank":2,"ready":true},"H":"Some"})");
  EXPECT_EQ(WebSocketAgent::Frame("None", {}), R"({"C":{},"H":"None"})");
}

TEST_F(SocketsTest, WorldChatReachesLaterPlayers) {
  enterWorldChat();
  const auto bea = connect(beasChat, "NormalConnect");
  EXPECT_THAT(bea->heard, HasSubstr("Hello"));
  bea->say("NormalChat", {{"msg", "안녕"}, {"nickname", "Rowan"}});
  ASSERT_TRUE(comes([this] { return chat.NormalChatDataList.size() == 2; }));
  const ChattingPopupManager::ChatData line = chat.NormalChatDataList.back();
  EXPECT_EQ(line.nickname + line.contents, "Bea안녕") << "nobody speaks under another name";

  BattleLog::REQ("1,2&3:");
  SystemChat::REQ(ChattingPopupManager::Review, "1");
  NormalChatReport::REQ(line.nickname, line.time);
  EXPECT_TRUE(hears(*bea, "1,2&3:"));
  ASSERT_TRUE(comes([] { return bool(findFirst<PopupMessage>()); }));
  EXPECT_EQ(takeBoxText(), Lang::MSG("CHATTING_DECLARE_OK"));
  NormalChat::REQ(std::string(129, 'a'));
  EXPECT_TRUE(warns(51));

  Nets::GAME_CHATTING().Close();
  app->runFor(301);
  ASSERT_TRUE(comes([this] { return chat.AllChatDataList.size() == 3 && chat.AllChatDataList.back().isRecent; }));
  EXPECT_EQ(chat.SystemChatDataList.at(0).data, "1");

  for (int i = 1; i <= chat::linesKept; ++i)
    bea->say("SystemChat", {{"kind", chat::Review}, {"data", toBase64(std::to_string(100 + i))}});
  ASSERT_TRUE(hears(*bea, toBase64(std::to_string(100 + chat::linesKept))));
  EXPECT_THAT(connect(beasChat, "NormalConnect")->heard, testing::Not(HasSubstr(toBase64("1"))))
      << "it was too long ago";
}

TEST_F(SocketsTest, ChatNeedsTicketOfPlayer) {
  const std::string withoutTicket = beasChat.substr(0, beasChat.find('?'));
  const std::pair<std::string, const char*> claims[] = {
      {beasChat, "Incunable"}, {beasChat, "Rowan"}, {withoutTicket, "Rowan"}, {withoutTicket, ""}};
  for (const auto& [address, name] : claims) {
    const auto stranger = connect(address, "NormalConnect", name);
    stranger->socket.send("no frame");
    stranger->say("NormalChat", {{"msg", "Boo"}});
    EXPECT_TRUE(hears(*stranger, R"({"H":"NormalChat","E":"6"})")) << name;
  }

  stopServer();
  const Other late(beasChat);
  ASSERT_TRUE(comes([&] { return late.socket.isClosed(); }));
  EXPECT_GT(log.count(withoutTicket), 0);
  EXPECT_EQ(log.count(beasChat.substr(beasChat.find('='))), 0) << "a ticket is for no log";
}

TEST_F(SocketsTest, InvalidFramesAreDropped) {
  enterWorldChat();
  const std::string frames[] = {
      "my secret",
      R"({"C": "{}"})",
      R"({"H": "Nets", "C": "{}"})",
      R"({"H": "NormalChat", "C": "my secret"})",
      R"({"H": "NormalChat", "C": "{\"time\": \"my secret\"}"})",
      R"({"H": "SystemChat", "C": "{\"kind\": 7, \"data\": \"my secret!\"}"})",
      R"({"H": "ClanMacroChat", "C": "{\"msg\": \"my secret\"}"})",
      R"({"H": "ConquestMacroChat", "C": "{\"msg\": 999}"})",
      R"({"H": "ConquestCreate", "C": "{\"c_gold\": 5}"})",
      R"({"H": "ConquestJoin", "C": "{\"c_gold\": 5, \"info\": {\"nickname\": [\"Bea\"]}}"})",
      R"({"H": "ConquestInvite", "C": "{\"rank\": 6, \"receiver\": \"Rowan\"}"})",
      R"({"C": )" + std::string(200'000, '[') + std::string(200'000, ']') + R"(, "H": "NormalChat"})",
  };
  for (const std::string& frame : frames) WebSocketAgent::OnMessageReceived(frame);
  EXPECT_EQ(log.count("frame is dropped"), int(std::size(frames)));
  EXPECT_EQ(log.count("secret"), 0);
  EXPECT_EQ(user.Gold, 10'000);
  EXPECT_TRUE((WebSocketHandler{"NormalConnect", "{}", "6"}.handle())) << "missing lists are empty; C counts before E";
  EXPECT_EQ(takeBoxText(), "");
  NormalChat::REQ("Still here");
  EXPECT_TRUE(comes([this] { return chat.AllChatDataList.size() == 2; }));
}

TEST_F(SocketsTest, ClanChatIsForMembers) {
  Clan readers = game->clans->found("Readers", "Bea");
  game->clans->admit(readers, "Rowan");
  game->clans->save(readers);
  auto bea = connect(beasChat, "Connect");
  bea->say("ClanMacroChat", {{"msg", 4}});
  bea->say("ClanEventChat", {{"place", 4}, {"mod_id", 101}});
  ASSERT_TRUE(hears(*bea, "ClanEventChat"));

  logIn("Rowan");
  ASSERT_TRUE(comes([this] { return clan.connect_member_list.size() == 2; }));
  ASSERT_EQ(clan.chat_list.size(), 2u);
  EXPECT_EQ(clan.chat_list[0].msg, MacroScript::GET(4)->desc);
  ClanChat::REQ("Good evening");
  EXPECT_TRUE(hears(*bea, "Good evening"));
  ASSERT_TRUE(comes([this] { return clan.chat_list.size() == 3; }));
  EXPECT_EQ(clan.chat_list.back().kind, ClanData::General);
  bea.reset();
  EXPECT_TRUE(comes([this] { return clan.connect_member_list == std::vector<std::string>{"Rowan"}; }));

  Connect::REQ();
  ClanChat::REQ("");
  EXPECT_TRUE(warns(51));
  EXPECT_EQ(clan.chat_list.size(), 3u) << "the history comes once";
  ASSERT_TRUE(ask<ClanSecession>().IsSucceed());
  ClanChat::REQ("Anybody?");
  EXPECT_TRUE(warns(41));
  EXPECT_EQ(clan.state, ClanData::None);
  EXPECT_FALSE(Nets::IsOpenClanChatting());
}

// Both addresses lead to the same server, the second one under another name.
TEST_F(SocketsTest, ThirdPartyServerLeadsOnlyToItself) {
  Credentials::ownServer.clear();
  const std::string own = chat.chatAddress;
  for (const std::string& address : {own, "localhost" + own.substr(own.find(':'))}) {
    chat.Init(address);
    ASSERT_TRUE(comes([] { return Nets::IsOpenGameChatting() || Nets::GAME_CHATTING().IsClosed(); }));
    EXPECT_EQ(Nets::IsOpenGameChatting(), address == own) << address;
  }
}

TEST_F(SocketsTest, DissolvedClansChatIsForgotten) {
  ASSERT_TRUE(ask<ClanCreate>("Readers", false).IsSucceed());
  const auto rowan = connect(chat.chatAddress, "Connect", "Rowan");
  rowan->say("ClanChat", {{"msg", "Between us"}});
  ASSERT_TRUE(hears(*rowan, "Between us"));
  ASSERT_TRUE(ask<ClanDeconstruction>().IsSucceed());
  game->clans->save(game->clans->found("Readers", "Bea"));
  const auto bea = connect(beasChat, "Connect");
  EXPECT_THAT(bea->heard, testing::AllOf(HasSubstr("c_h"), testing::Not(HasSubstr("Between us"))));
}

TEST_F(SocketsTest, ClanChatSurvivesServerRestart) {
  game->clans->save(game->clans->found("Readers", "Bea"));
  auto bea = connect(beasChat, "Connect");
  bea->say("ClanChat", {{"msg", "Good night"}});
  ASSERT_TRUE(hears(*bea, "Good night"));
  bea.reset();
  stopServer();
  startServer();
  HttpAgent::SESSION.clear();
  logIn("Bea");
  EXPECT_THAT(connect(chat.chatAddress, "Connect")->heard, HasSubstr("Good night"));
}

// They would be sent to everybody who enters.
TEST_F(SocketsTest, LongAnnouncementsAreNotKept) {
  const std::string data(100'000, 'a');
  game->clans->save(game->clans->found("Readers", "Bea"));
  for (const auto& [entry, announcement] : {std::pair("NormalConnect", "SystemChat"), {"Connect", "ClanEventChat"}}) {
    const auto bea = connect(beasChat, entry);
    bea->say(announcement, {{"kind", chat::Looting}, {"data", data}});
    EXPECT_TRUE(hears(*bea, codeOf(Error::LineRefused))) << announcement;
  }

  game->database.transact([&] {
    game->database.write("clan_chats", "Readers",
                         R"({"lines":[{"kind":2,"data":")" + data + R"("},{"msg":"Good night"}]})");
  });
  stopServer();
  startServer();
  HttpAgent::SESSION.clear();
  logIn("Bea");
  const auto bea = connect(chat.chatAddress, "Connect");
  EXPECT_THAT(bea->heard, HasSubstr("Good night"));
  EXPECT_LT(bea->heard.size(), data.size());
}

TEST_F(SocketsTest, ConquestSearchAndRefund) {
  enterConquest();
  party.rank = 5;
  ConquestJoin::REQ(party.rank);
  ASSERT_TRUE(comes([this] { return party.NowState == party.Search; }));
  EXPECT_TRUE(warns(12)) << "too dear";

  party.rank = 0;
  ConquestJoin::REQ(0);
  ASSERT_TRUE(partyIs("Rowan "));
  EXPECT_EQ(party.NowState, party.PartyIn);
  EXPECT_EQ(user.Gold, 8000);
  ConquestInvite::REQ("Bea");
  EXPECT_TRUE(warns(13)) << "her world chat is closed";
  ConquestInvite::REQ("Incunable");
  ConquestInvite::REQ("Doodle");
  ConquestExile::REQ("Doodle");
  ConquestReady::REQ(true);
  EXPECT_TRUE(partyIs("Rowan! Incunable "));
  ConquestExit::REQ();
  EXPECT_TRUE(comes([this] { return user.Gold == 10'000; }));
  EXPECT_EQ(stored().gold, 10'000);

  prepareAccount("Rowan", [](Account& account) { account.superPassEnd = Date::utcNow() + std::chrono::days(1); });
  ConquestCreate::REQ(0, true);
  ASSERT_TRUE(partyIs("Rowan "));
  EXPECT_EQ(stored().gold, 10'000) << "it is free with the super pass";
  const auto bea = connect(beasConquest, "ConquestLogin");
  bea->say("ConquestJoin", {{"rank", 0}});
  EXPECT_TRUE(hears(*bea, R"(\"average_time\":2)")) << "there is no open party";
  party.CloseSocket();
  EXPECT_TRUE(comes([] { return !Nets::CONQUEST().IsOpen(); }));
}

TEST_F(SocketsTest, ConquestInvitationAndExile) {
  enterWorldChat();
  const auto bea = connect(beasConquest, "ConquestLogin");
  bea->say("ConquestCreate", {{"rank", 1}, {"secret", true}});
  ASSERT_TRUE(hears(*bea, "ConquestCreate"));
  enterConquest();
  ConquestInviteJoin::REQ("Bea");
  EXPECT_TRUE(warns(61)) << "not invited";

  bea->say("ConquestInvite", {{"nickname", "Rowan"}});
  ASSERT_TRUE(comes([] { return bool(findFirst<PopupAlarm>()); }));
  findFirst<PopupAlarm>()->ClickOk();
  ASSERT_TRUE(partyIs("Bea Rowan "));
  EXPECT_EQ(user.Gold, 6000);
  ConquestMacroChat::REQ(7);
  EXPECT_TRUE(hears(*bea, "ConquestMacroChat"));
  ConquestExile::REQ("Bea");
  EXPECT_TRUE(warns(42));

  bea->say("ConquestSecret", {{"secret", false}});
  bea->say("ConquestMandate", {{"nickname", "Rowan"}});
  ASSERT_TRUE(comes([this] { return party.masterNickname == "Rowan"; }));
  EXPECT_FALSE(party.isSecret);
  EXPECT_EQ(takeBoxText(), Lang::MSG("CONQUEST_MASTER_DELEGATE_OK"));
  ConquestMandate::REQ("Bea");
  ASSERT_TRUE(comes([this] { return party.masterNickname == "Bea"; }));

  bea->say("ConquestExile", {{"nickname", "Rowan"}});
  ASSERT_TRUE(partyIs(""));
  EXPECT_EQ(takeBoxText(), Lang::MSG("CONQUEST_BANISH_OK"));
  EXPECT_EQ(user.Gold, 10'000);
}

TEST_F(SocketsTest, UnknownPhrasesAreRefused) {
  const auto bea = connect(beasConquest, "ConquestLogin");
  bea->say("ConquestCreate", {{"rank", 0}, {"secret", true}});
  bea->say("ConquestMacroChat", {{"msg", std::string(10'000, 'x')}});
  EXPECT_TRUE(hears(*bea, R"({"H":"ConquestMacroChat","E":"2"})"));
}

TEST_F(SocketsTest, ResetAccountLeavesConquest) {
  enterConquest();
  ConquestCreate::REQ(0, false);
  ASSERT_TRUE(partyIs("Rowan "));
  const auto bea = connect(beasConquest, "ConquestLogin");
  bea->say("ConquestJoin", {{"rank", 0}});
  bea->say("ConquestReady", {{"ready", true}});
  ASSERT_TRUE(partyIs("Rowan Bea! "));
  seconds = 6;
  ASSERT_TRUE(hears(*bea, "ConquestGame"));
  ASSERT_TRUE(ask<InitAccount>().IsSucceed());
  EXPECT_TRUE(hears(*bea, R"(\"master\":\"Bea\")"));
  logIn("Rowan");
  EXPECT_THAT(connect(party.Adress, "ConquestLogin", "Rowan")->heard, testing::Not(HasSubstr("Bea")));
}

TEST_F(SocketsTest, LostConnectionIsSoonReopened) {
  static bool isOpen;
  isOpen = false;
  int attempts = 0;
  const SequenceHandle reopening = party.start(Nets::keepOpen([] { return isOpen; }, [&] { ++attempts; }));
  app->runFor(60);
  EXPECT_EQ(attempts, 3) << "at growing intervals";
  isOpen = true;
  app->runFor(60);
  isOpen = false;
  app->runFor(6);
  EXPECT_EQ(attempts, 4) << "and soon again after the next loss";
  reopening.stop();
}

TEST_F(SocketsTest, ConquestStakeIsRefundedAfterServerRestart) {
  enterConquest();
  ConquestCreate::REQ(0, true);
  ASSERT_TRUE(partyIs("Rowan "));
  EXPECT_EQ(party.NowState, party.PartyIn);
  stopServer();
  startServer();
  logIn("Rowan");
  EXPECT_EQ(user.Gold, 10'000);
}
