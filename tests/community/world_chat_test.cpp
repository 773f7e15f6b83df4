#include "community/chat/game_chat.h"
#include "core/base/setting_manager.h"
#include "core/ui/plain_text.h"
#include "data/player/add_resource_data.h"
#include "data/tables/item_script.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/net_fixture.h"
#include "engine/scene/clock.h"
#include "engine/ui/scroll_view.h"
#include "rewards/weekly/weekly_reward_requests.h"
#include "rewards/weekly/weekly_reward_script.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/community/socket_server.h"
#include "two_players_test.h"

using namespace engine;
using Manager = ChattingPopupManager;
using testing::HasSubstr;

namespace {

struct WorldChatTest : TwoPlayersTest {
  WorldChatTest() {
    now = Date::fromUnix(2'300'000'000);  // in 2042, beyond signed 32-bit Unix time
    enterLobby();
    beaEnters("NormalConnect");
    // The line's echo shows that the chat's history has arrived, too.
    EXPECT_TRUE(comes(Nets::IsOpenGameChatting));
    app->frame();
    EXPECT_TRUE(chat.OnClickSend("Hello"));
    EXPECT_TRUE(comes([this] { return !chat.AllChatDataList.empty(); }));
    chat.ReloadChattingPanel();
  }

  void beaSays(std::string_view header, WebSocketAgent::Body body) {
    const std::size_t before = chat.AllChatDataList.size();
    bea->say(header, body);
    ASSERT_TRUE(comes([&] { return chat.AllChatDataList.size() > before; }));
    app->frame();
  }
  void beaAnnounces(Manager::Kind kind, const std::string& data) {
    beaSays("SystemChat", {{"kind", int(kind)}, {"data", toBase64(data)}});
  }
  static std::vector<Ref<GameChat>> rows() { return findAll<GameChat>(); }

  Manager& chat = *Manager::Instance();
};

}  // namespace

TEST_F(WorldChatTest, LinesAreWrittenReadAndReported) {
  go("ChatButton");
  field("ChattingInput").setText(std::string(129, 'a'));
  go("Writing/Send");
  EXPECT_EQ(takeBoxText(), Lang::MSG("REGISTER_COMMENT_ERROR_MAX"));
  EXPECT_EQ(field("ChattingInput").text().size(), 129u);
  field("ChattingInput").setText(std::string(128, 'b'));
  go("Writing/Send");
  EXPECT_TRUE(beaHears(std::string(128, 'b')));
  EXPECT_EQ(field("ChattingInput").text(), "");
  EXPECT_TRUE(field("ChattingInput").isFocused()) << "for the next line";
  ASSERT_TRUE(comes([] { return rows().size() == 2; }));

  const std::string nasty = "<size=900>Boo" + std::string(100, '\n') + "!";
  beaSays("NormalChat", {{"msg", nasty}});
  EXPECT_EQ(rows()[2]->Contents->text(), plainText(nasty));
  EXPECT_LT(rows()[2]->object().rectangle()->height(), 80);

  ASSERT_EQ(press(rows()[0]->Nickname->object()), "");
  EXPECT_FALSE(isShown("Declare")) << "nobody reports their own line";
  ASSERT_EQ(press(rows()[2]->Nickname->object()), "");
  look("chat-report");
  go("Declare");
  go("YesButton");
  ASSERT_TRUE(comes([] { return bool(findFirst<PopupMessage>()); }));
  EXPECT_EQ(takeBoxText(), Lang::MSG("CHATTING_DECLARE_OK"));

  setTimeScale(0);
  go("Window/Head/Close", 0);
  EXPECT_NE(press("Setup"), "") << "a second press on the same place doesn't open the options";
  app->frames(30);
  EXPECT_FALSE(isShown("ChattingInput")) << "it closes in a pause, too";
}

TEST_F(WorldChatTest, SendingDoesntInterruptConnecting) {
  go("ChatButton");
  EXPECT_FALSE(isShown("Offline"));
  RawPeer slow;
  chat.Init(slow.address);
  ASSERT_TRUE(comes([&] { return slow.poll(), !slow.received.empty(); }));
  field("ChattingInput").setText("Hello");
  go("Writing/Send");
  EXPECT_TRUE(slow.isConnected());
  EXPECT_EQ(field("ChattingInput").text(), "Hello");
  EXPECT_TRUE(isShown("Offline"));
  look("chat-offline");
}

TEST_F(WorldChatTest, ChatFloodIsLimited) {
  for (int number = 1; number <= 30; ++number)
    bea->say("NormalChat", {{"msg", "Line " + std::to_string(number) + "."}});
  EXPECT_TRUE(beaHears(codeOf(Error::LineRefused)));
  EXPECT_THAT(bea->heard, HasSubstr("Line 20."));
  EXPECT_THAT(bea->heard, testing::Not(HasSubstr("Line 21.")));
}

TEST_F(WorldChatTest, AnnouncementsPopUpUnlessDisabledOrVisible) {
  const std::string rankUp = R"({"hero_id":1,"value":70})";
  beaAnnounces(Manager::RankUp, rankUp);
  EXPECT_THAT(textAt("ChattingAlarm"), testing::AllOf(HasSubstr("Bea"), HasSubstr("70")));
  wait(2);
  look("chat-toast");
  Manager::ChatData second = chat.AllChatDataList.back();
  chat.OnAddSystemChat(second);
  wait(2);
  EXPECT_TRUE(isShown("ChattingAlarm")) << "the second has its own three seconds";
  wait(1.2f);
  EXPECT_FALSE(isShown("ChattingAlarm"));
  second.nickname = "Rowan";
  chat.OnAddSystemChat(second);
  EXPECT_FALSE(isShown("ChattingAlarm")) << "it is the player's own";

  go("ChatButton");
  beaAnnounces(Manager::TechUp, rankUp);
  EXPECT_FALSE(isShown("ChattingAlarm"));
  go("SystemTab");
  EXPECT_EQ(rows().size(), 4u);
  go("PlayersTab");
  EXPECT_EQ(rows().size(), 1u);
  go("Head/Alram");
  go("Window/Head/Close");
  beaAnnounces(Manager::RankUp, rankUp);
  EXPECT_FALSE(isShown("ChattingAlarm"));
}

TEST_F(WorldChatTest, RivalsAnswerGreetingsAndReportFinds) {
  pass(std::chrono::seconds(2));
  ASSERT_TRUE(comes([this] { return chat.NormalChatDataList.size() == 2; }));
  EXPECT_TRUE(game->findPlayer(chat.NormalChatDataList[1].nickname));
  EXPECT_EQ(chat.NormalChatDataList[1].contents, "Hello!");
  beaSays("NormalChat", {{"msg", "Which hero is this?"}});
  pass(std::chrono::seconds(2));
  game->sockets->isFindDue = true;
  ASSERT_TRUE(comes([this] { return chat.AllChatDataList.size() > 3; }));
  EXPECT_EQ(chat.AllChatDataList[3].kind, Manager::Looting) << "nobody answers the question";
  EXPECT_TRUE(isShown("ChattingAlarm"));
  EXPECT_TRUE(comes([this] { return chat.AllChatDataList.size() == 5; }));
}

TEST_F(WorldChatTest, OnlyMilestonesAndRareFindsAreAnnounced) {
  for (const int rank : {76, 100, 75}) chat.AddRankUp(1, rank);
  AddResourceData bundle = AddResourceData().AddItem({101, 201}).AddMod({201, 401});
  bundle.hero = {2};
  UserData::Instance()->IncResouce(RecordTypes::Place::World, bundle, "3,5");
  chat.AddLooting(RecordTypes::Place::MessageAdmin, AddResourceData().AddMod(401), "Dear Rowan");
  chat.AddReview(1, 2, 3, 4, 5);
  ASSERT_TRUE(comes([this] { return chat.AllChatDataList.back().kind == Manager::Review; }));

  const auto& lines = chat.SystemChatDataList;
  ASSERT_EQ(lines.size(), 6u);
  EXPECT_EQ(lines[0].data, R"({"hero_id":1,"value":75})");
  EXPECT_THAT(lines[1].contents, HasSubstr(ItemScript::GET(201)->GetNameWithColor()));
  EXPECT_THAT(lines[2].contents, HasSubstr(StageDataScript::GET(3)->Name));
  EXPECT_EQ(lines[3].data, R"({"place":"World","mod_id":0,"item_id":0,"skin_id":0,"hero_id":2,"data":"3,5"})");
  EXPECT_THAT(lines[4].data, testing::Not(HasSubstr("Dear")));
  EXPECT_THAT(lines[5].contents, HasSubstr(StageUnitScript::GET(4)->name + ", " + StageUnitScript::GET(5)->name));
}

TEST_F(WorldChatTest, InvalidAnnouncementsAreIgnored) {
  const std::pair<Manager::Kind, const char*> broken[] = {
      {Manager::Review, ""},
      {Manager::Review, "1,2"},
      {Manager::Review, "1,2,3,4,x"},
      {Manager::Review, "9400"},
      {Manager::WeekReward, "99999"},
      {Manager::RankUp, "{"},
      {Manager::RankUp, R"({"hero_id":777777,"value":70})"},
      {Manager::TechUp, R"({"hero_id":1,"value":-5})"},
      {Manager::Looting, R"({"place":"Ball"})"},
      {Manager::Looting, R"({"place":99,"mod_id":401})"},
      {Manager::Looting, R"({"place":"World","mod_id":401,"data":"{0}"})"},
      {Manager::Kind(8), ""}};
  for (const auto& [kind, data] : broken)
    EXPECT_FALSE(Manager::MAKE_CHAT_DATA(kind, "Bea", toBase64(data), 0, false)) << data;

  bea->say("SystemChat", {{"kind", int(Manager::WeekReward)}, {"data", toBase64("1")}});
  beaSays("NormalChat", {{"msg", "Done"}});
  EXPECT_TRUE(chat.SystemChatDataList.empty()) << "the server doesn't pass it on";
}

TEST_F(WorldChatTest, AnnouncementsOpenTheirPages) {
  const int ranking = WeeklyRewardScript::GET_FIRST_ID(WeeklyRewardScript::Normal);
  prepareAccount("Rowan", [&](Account& account) { account.seasons[0].waiting = {{ranking, 1}}; });
  for (const View view : {View::book, View::weekly_reward}) {
    const std::size_t before = chat.SystemChatDataList.size();
    if (view == View::book)
      chat.AddReview(1);
    else
      ASSERT_TRUE(ask<WeeklyRewardRecv>().IsSucceed());
    ASSERT_TRUE(comes([&] { return chat.SystemChatDataList.size() > before; }));
    chat.OnChattingPanel();
    wait();
    ASSERT_EQ(press(rows().back()->object().find("Words")), "");
    wait();
    EXPECT_EQ(nowView(), view);
    EXPECT_FALSE(isShown("ChattingInput"));
  }
}

TEST_F(WorldChatTest, FullListDropsOldestAndKeepsPosition) {
  SettingManager::Instance()->settingData.graphic = 0;
  go("ChatButton");
  const auto hear = [this](const char* writer, int number) {
    chat.OnAddNormalChat(Manager::MAKE_NORMAL_CHAT_DATA(writer, std::to_string(number), 0, false));
    app->frame();
  };
  for (int number = 1; number <= 31; ++number) hear("Bea", number);
  ASSERT_EQ(rows().size(), 30u);
  EXPECT_EQ(rows().front()->Contents->text(), "2");
  EXPECT_EQ(chat.AllChatDataList.size(), 30u);
  ScrollView& list = *findShown("ChattingScroll")->get<ScrollView>();
  EXPECT_EQ(list.vertical(), 0);

  list.setVertical(0.5f);
  const Ref<GameChat> read = rows()[15];
  const float height = read->object().position().y;
  hear("Bea", 32);
  EXPECT_NEAR(read->object().position().y, height, 0.5f);
  hear("Rowan", 33);
  EXPECT_EQ(list.vertical(), 0);
}
