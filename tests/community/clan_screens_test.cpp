#include "app/game_master.h"
#include "community/clan/chat.h"
#include "community/clan/clan_info_view.h"
#include "community/clan/clan_list_data.h"
#include "community/clan/clan_person_row.h"
#include "core/ui/plain_text.h"
#include "data/player/add_resource_data.h"
#include "data/tables/macro_script.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/list.h"
#include "rules/clans.h"
#include "rules/errors.h"
#include "server/community/clans.h"
#include "tour/unreliable_network.h"
#include "two_players_test.h"

using namespace engine;
using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

struct ClanScreensTest : TwoPlayersTest {
  void found(const std::string& name, const std::string& master, const std::vector<std::string>& members = {},
             const std::vector<std::string>& applicants = {}) {
    Clan made = game->clans->found(name, master);
    for (const std::string& member : members) game->clans->admit(made, member);
    for (const std::string& applicant : applicants) made.waiting.push_back({applicant, Date::utcNow()});
    game->clans->save(made);
  }
  void openClan(const Preparation& preparation = {}) {
    enterLobby(preparation);
    go("Clan/Button");
  }
  void awaitChannel() {
    ASSERT_TRUE(comes([this] { return !clan.connect_member_list.empty(); }));
  }
  template <class Row>
  static std::string rowOf(const std::string& name, Ref<Text> Row::* label) {
    for (const Ref<Row>& row : findAll<Row>())
      if (((*row).*label)->text() == name) return row->object().path();
    return "no row of " + name;
  }
  static std::string clanRow(const std::string& name) { return rowOf(name, &ClanListData::ClanName); }
  static std::string personRow(const std::string& name) { return rowOf(name, &ClanPersonRow::Nickname); }
  static std::string actions() {
    return (isShown("Button1") ? textAt("Button1") : "") + (isShown("Button2") ? ", " + textAt("Button2") : "");
  }
  void askToJoin(const std::string& name) {
    go(clanRow(name) + "/Crest");
    go(clanRow(name) + "/Action/Join");
    go("YesButton");
    go("OkButton");
  }
  void reopen() {
    back();
    go("Clan/Button");
  }

  ClanData& clan = *ClanData::Instance();
};

}  // namespace

TEST_F(ClanScreensTest, ClanIsFoundedAndGreetingChanged) {
  openClan([](PlayerState& account) { account.gold = 2999; });
  const std::pair<const char*, std::string> objections[] = {{"", Lang::MSG("SelectClanName")},
                                                            {"마", Lang::ERROR_MSG(38)},
                                                            {"Night owls", Lang::ERROR_MSG(38)},
                                                            {"Thirteenchars", Lang::MSG("ClanCreateFail2")},
                                                            {"Readers", Lang::MSG("ClanCreateFail1")}};
  for (const auto& [name, objection] : objections) {
    field("inputClanName").setText(name);
    go("ClanCreateButton", 0);
    EXPECT_EQ(takeBoxText(), objection) << name;
  }

  openClan([](PlayerState& account) { account.gold = 3000; });
  field("inputClanName").setText("Readers");
  go("VisibleToggle");
  go("ClanCreateButton");
  go("OkButton");
  EXPECT_EQ(nowView(), View::clan_main);
  EXPECT_EQ(UserData::Instance()->Gold, 0);
  EXPECT_FALSE(game->clans->of("Rowan")->isOpen);

  go("Ways/List");
  EXPECT_NE(press("ClanCreateButton"), "");
  go(clanRow("Marginalia") + "/ShowGreeting");
  EXPECT_NE(press("GreetingMsgChangeYesButton"), "") << "it is another master's";
  back();
  go("Clan 0/ShowGreeting");
  field("GreetingMsgInput").setText(std::string(257, 'a'));
  go("GreetingMsgChangeYesButton");
  EXPECT_EQ(takeBoxText(), Lang::MSG("CLAN_GREETING_INPUT_MAX_ERROR"));
  const std::string greeting = "<size=900>Quiet,\nplease" + std::string(233, '!');
  field("GreetingMsgInput").setText(greeting);
  EXPECT_EQ(textAt("GreetingMsgCount"), "256 / 256");
  go("GreetingMsgChangeYesButton");
  EXPECT_EQ(textAt("Clan 0/Words/Greeting"), plainText(greeting));
  look();
}

TEST_F(ClanScreensTest, RefusedApplicantCanApplyElsewhere) {
  found("Readers", "Bea");
  openClan();
  askToJoin("Readers");
  EXPECT_EQ(textAt("Clan 0/Words/Head/ClanName"), "Readers");
  EXPECT_EQ(findAll<ClanListData>().size(), 6u);
  go(clanRow("Marginalia") + "/Crest");
  EXPECT_FALSE(isShown("Join"));
  go("Clan 0/Action/Cancel");
  go("YesButton");
  EXPECT_EQ(clan.state, ClanData::None);

  go(clanRow("Readers") + "/Info");
  go("Button1");
  go("OkButton");
  EXPECT_EQ(actions(), "Withdraw");
  go(personRow("Bea"));
  EXPECT_EQ(actions(), "");
  Clan readers = game->clans->of("Rowan").value();
  readers.waiting.clear();
  game->clans->save(readers);
  back(1);
  EXPECT_EQ(clan.state, ClanData::None);

  askToJoin("Endpapers");
  EXPECT_EQ(clan.clan_name, "Endpapers");
  pass(1min);
  awaitServersClock();
  reopen();
  go(clanRow("Endpapers") + "/Info");
  EXPECT_EQ(actions(), "Leave");
}

TEST_F(ClanScreensTest, RefusedJoinKeepsList) {
  found("Readers", "Bea");
  openClan();
  game->clans->erase(game->clans->of("Bea").value());
  go(clanRow("Readers") + "/Crest");
  go(clanRow("Readers") + "/Action/Join");
  go("YesButton");
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(int(Error::NotFound)));
  EXPECT_TRUE(isShown(clanRow("Readers") + "/Action/Join"));
}

TEST_F(ClanScreensTest, PullingListLoadsNextPage) {
  for (int i = 0; i < 12; ++i) found("Clan" + std::to_string(i), "Nobody" + std::to_string(i));
  openClan();
  List& list = *findShown("ClanListContent")->get<List>();
  for (const int rows : {10, 17, 17}) {
    EXPECT_EQ(list.rowCount(), rows);
    list.setVertical(0);
    ASSERT_EQ(turnWheel("ClanListContent", -1), "");
    wait();
  }
  reopen();
  EXPECT_TRUE(isShown("Clan 0")) << "a new list begins at its top";
}

TEST_F(ClanScreensTest, MasterManagesMembersAndHandsOver) {
  prepareAccount("Cleo");
  prepareAccount("Dan");
  found("Readers", "Rowan", {"Bea"}, {"Cleo", "Dan"});
  enterLobby();
  beaEnters("Connect");
  ASSERT_TRUE(comes([this] { return clan.connect_member_list.size() == 2; }));
  go("Clan/Button");
  EXPECT_TRUE(isShown("ClanInfoMark"));
  go("Ways/Info");
  EXPECT_EQ(actions(), "Leave, Dissolve");
  go(personRow("Cleo"));
  EXPECT_EQ(actions(), "Reject, Approve");
  look("clan-applicant");
  go("Button2");
  go(personRow("Dan"));
  go("Button1");
  EXPECT_EQ(textAt("MemberCountText"), "3 / 30");
  EXPECT_EQ(findAll<ClanPersonRow>().size(), 3u);
  go("JoinConditionButton");
  EXPECT_FALSE(isShown("JoinConditionCheckmark"));
  EXPECT_TRUE(game->clans->of("Rowan")->isOpen);

  go(personRow("Bea"));
  go("Button1");
  go("YesButton");
  EXPECT_EQ(takeBoxText(), "Bea has been banished.");
  EXPECT_TRUE(comes([this] { return clan.connect_member_list.size() == 1; }));

  go(personRow("Cleo"));
  go("Button2");
  go("YesButton");
  EXPECT_EQ(actions(), "Leave");
  EXPECT_NE(press("JoinConditionButton"), "");
  go("Button1");
  go("YesButton", 1);
  EXPECT_EQ(nowView(), View::clan_guest);
  EXPECT_TRUE(clan.connect_member_list.empty());
  EXPECT_FALSE(Nets::IsOpenClanChatting());
}

TEST_F(ClanScreensTest, RefusedCardDoesntShowPreviousMember) {
  found("Readers", "Rowan", {"Bea"});
  openClan();
  awaitChannel();
  go("Ways/Info");
  http::setNetworkFaults(
      [](const std::string&) { return http::NetworkFault{.reachesServer = false, .body = R"({"E": "2"})"}; });
  go(personRow("Bea"));
  EXPECT_NE(takeBoxText(), "");
  EXPECT_FALSE(isShown("UserBannerPanel"));
  const SlowNetwork line(1);
  ASSERT_EQ(press(personRow("Bea")), "");
  app->runFor(0.5f);
  EXPECT_EQ(findShown("UserBannerPanel")->get<CanvasGroup>()->alpha, 0);
}

TEST_F(ClanScreensTest, LobbyMarksApplicantsForNewMaster) {
  prepareAccount("Cleo");
  found("Readers", "Bea", {"Rowan"}, {"Cleo"});
  enterLobby();
  awaitChannel();
  EXPECT_FALSE(isShown("newMarkClan"));
  Clan readers = game->clans->of("Rowan").value();
  readers.master = "Rowan";
  game->clans->save(readers);
  Nets::ResetClanChatting();
  clan.CheckSocket();
  ASSERT_TRUE(comes([this] { return clan.joinWaitCount == 1; }));
  go("Menu/Missions");
  back();
  EXPECT_TRUE(isShown("newMarkClan"));
}

TEST_F(ClanScreensTest, AcceptanceIsShownInClanList) {
  found("Readers", "Bea", {}, {"Rowan"});
  openClan();
  EXPECT_TRUE(isShown("Clan 0/Action/Cancel"));
  Clan readers = game->clans->of("Bea").value();
  readers.waiting.clear();
  game->clans->admit(readers, "Rowan");
  game->clans->save(readers);
  reopen();
  EXPECT_EQ(takeBoxText(), "");
  EXPECT_FALSE(isShown("Clan 0/Action/Cancel"));
  reopen();
  EXPECT_EQ(nowView(), View::clan_main);
}

TEST_F(ClanScreensTest, LateWithdrawalIsRefused) {
  found("Readers", "Bea", {}, {"Rowan"});
  openClan();
  go(clanRow("Readers") + "/Info");
  Clan readers = game->clans->of("Bea").value();
  readers.waiting.clear();
  game->clans->admit(readers, "Rowan");
  game->clans->save(readers);
  go("Button1");
  go("YesButton", 2);
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(int(Error::NotFound)));
  EXPECT_EQ(actions(), "Withdraw");
  back();
  EXPECT_EQ(clan.state, ClanData::Join) << "the list shows the answer";
}

TEST_F(ClanScreensTest, LeavingClearsChatMark) {
  found("Readers", "Bea", {"Rowan"});
  openClan();
  awaitChannel();
  go("Ways/List");
  clan.RecvChat("Bea", "Bye");
  go(clanRow("Readers") + "/Info");
  go("Button1");
  go("YesButton", 2);
  EXPECT_EQ(clan.state, ClanData::None);
  EXPECT_TRUE(clan.chat_list.empty());
  back();
  EXPECT_EQ(nowView(), View::main);
  EXPECT_FALSE(isShown("newMarkClan"));
}

TEST_F(ClanScreensTest, DissolvedClanCanBeLeft) {
  found("Readers", "Bea", {"Rowan"});
  openClan();
  awaitChannel();
  go("Ways/Info");
  game->clans->erase(game->clans->of("Rowan").value());
  go("Button1");
  go("YesButton", 2);
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(int(Error::NotInClan)));
  EXPECT_EQ(actions(), "Leave");
  back(2);
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(int(Error::NotInClan)));
  EXPECT_EQ(nowView(), View::clan_guest);
}

TEST_F(ClanScreensTest, AttendanceInDissolvedClanOpensList) {
  found("Readers", "Bea", {"Rowan"});
  openClan();
  awaitChannel();
  game->clans->erase(game->clans->of("Rowan").value());
  go("SituationAttendance", 2);
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(int(Error::NotInClan)));
  EXPECT_EQ(nowView(), View::clan_guest);
}

TEST_F(ClanScreensTest, BanishmentWhileOfflineIsShownOnce) {
  found("Readers", "Bea", {"Rowan"});
  enterLobby();
  awaitChannel();
  game->clans->erase(game->clans->of("Rowan").value());
  Nets::CLAN_CHATTING().Close();
  ASSERT_TRUE(comes([] { return Nets::CLAN_CHATTING().IsClosed(); }));
  const SlowNetwork line(8);
  go("Clan/Button", 0);
  ASSERT_TRUE(comes([] { return bool(findFirst<PopupMessage>()); })) << "the channel refuses, and then the server";
  wait(2);
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(int(Error::NotInClan)));
  EXPECT_EQ(nowView(), View::clan_guest);
}

TEST_F(ClanScreensTest, BanishedMemberCanJoinAnotherClan) {
  found("Readers", "Bea", {"Rowan"});
  enterLobby();
  awaitChannel();
  Clan readers = game->clans->of("Rowan").value();
  readers.members.pop_back();
  game->clans->whenLeft = {};  // it may only be called on the server's thread
  game->clans->save(readers);
  go("Clan/Button");
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(41));
  wait();
  ASSERT_EQ(nowView(), View::clan_guest);
  UserData::Instance()->IncResouce(RecordTypes::Place::Ball, AddResourceData().AddMod(401), "");
  askToJoin("Marginalia");
  EXPECT_EQ(textAt("Head/ClanName"), "Marginalia");
  awaitChannel();
  wait(2);
  go("MacroTab");
  go("MacroChattingScrollContent/1");
  ASSERT_TRUE(comes([this] { return clan.chat_list.back().kind == ClanData::General; }));
  EXPECT_EQ(std::ranges::count(clan.chat_list, ClanData::Event, &ClanData::ChatData::kind), 1) << "found earlier";
}

TEST_F(ClanScreensTest, AttendanceAndMissionPayRewards) {
  openClan();
  askToJoin("Marginalia");
  awaitChannel();
  const int before = game->clans->attendances(game->clans->of("Rowan").value());
  EXPECT_TRUE(isShown("SituationAttendance/Complete"));
  go("SituationAttendance");
  EXPECT_EQ(textAt("SituationAttendance/Words/Text1"), format("{0}/50", before + 1));
  go("SituationAttendance");
  EXPECT_EQ(takeBoxText(), Lang::MSG("CLAN_ATTENDANCE_ERROR"));
  go("SituationClanMission");
  EXPECT_EQ(takeBoxText(), "");
  reopen();
  EXPECT_EQ(std::ranges::count(clan.chat_list, ClanData::Notice, &ClanData::ChatData::kind), 2) << "once a membership";

  pass(24h);
  go("SituationAttendance");
  EXPECT_EQ(takeBoxText(), Lang::MSG("TIME_UPDATE")) << "what was signed is yesterday's";

  pass(5 * 24h);
  openClan([](PlayerState& account) {
    RecordInfo& record = account.record_info;
    record.TotalWorld = record.TotalLeague = record.TotalDefence = record.TotalSummon = 50;
  });
  awaitChannel();
  const int gold = stored().gold, balls = UserData::Instance()->BallSuper;
  go("SituationAttendance");
  for (const std::string tile : {"SituationAttendance", "SituationClanMission"}) {
    EXPECT_TRUE(isShown(tile + "/Complete"));
    go(tile);
    for (int step = 0; step < 10 && isShown(tile + "/Complete"); ++step) back(2);
    EXPECT_FALSE(isShown(tile + "/Complete"));
    go(tile);
    EXPECT_EQ(takeBoxText(), "");
  }
  EXPECT_EQ(UserData::Instance()->Gold, gold + 5000);
  EXPECT_EQ(UserData::Instance()->BallSuper, balls + 1);
}

TEST_F(ClanScreensTest, MembersChatAndChallengeEachOther) {
  prepareAccount("Cleo");
  found("Readers", "Cleo", {"Rowan", "Bea"});
  enterLobby();
  awaitChannel();
  beaEnters("Connect");
  bea->say("ClanChat", {{"msg", "<color=red>Hi"}});
  ASSERT_TRUE(comes([] { return isShown("newMarkClan"); }));
  go("Clan/Button");
  EXPECT_EQ(findFirst<Chat>()->contentText->text(), plainText("<color=red>Hi"));

  field("ChatInput").setText("Good evening");
  go("SendButton");
  EXPECT_TRUE(beaHears("Good evening"));
  for (const int mod : {301, 401}) clan.ReqLooting(RecordTypes::Place::World, mod, 0, "2,1");
  bea->say("ClanMacroChat", {{"msg", 999}});
  bea->say("ClanEventChat", {{"place", 77}, {"mod_id", 401}});
  bea->say("ClanMacroChat", {{"msg", 4}});
  ASSERT_TRUE(comes([] { return findAll<Chat>().size() == 6; })) << "two of them notices";
  EXPECT_TRUE(beaHears("401"));
  EXPECT_THAT(bea->heard, testing::Not(HasSubstr("301")));
  expectInLog("is dropped");

  go("MemberTab");
  EXPECT_EQ(textAt("Person 0"), "Cleo");
  const auto colorOfBea = [] { return findShown(personRow("Bea"))->get<ClanPersonRow>()->Nickname->color(); };
  EXPECT_EQ(colorOfBea(), ZQColor::GetColor(ZQColor::NORMAL));
  bea.reset();
  EXPECT_TRUE(comes([&] { return colorOfBea() == ZQColor::GetColor(ZQColor::NORMAL_DARK); }));
  go(personRow("Bea"));
  EXPECT_EQ(GameMaster::Instance()->friendlyEnemyName, "Bea");
  EXPECT_TRUE(isShown("EnemyLineupButton"));
  go("LineupButton");
  back();
  EXPECT_EQ(textAt("Opponent"), format(Lang::MSG("CLAN_FRIENDLY_AGAINST"), "Bea")) << "also with another line-up";
  look("clan-opponent");
  go("MemberTab");
  go(personRow("Rowan"));
  EXPECT_FALSE(isShown("BattleButton"));
  go(personRow("Cleo"));
  go("BackButton");
  EXPECT_FALSE(isShown("newMarkClan"));
  go("Clan/Button");
  wait();
  EXPECT_FALSE(isShown("BattleButton")) << "another visit is for something else";
}

TEST_F(ClanScreensTest, LinesDuringDisconnectionArriveOnce) {
  found("Readers", "Rowan", {"Bea"});
  enterLobby();
  awaitChannel();
  beaEnters("Connect");
  const auto times = [this](const char* words) {
    return std::ranges::count(clan.chat_list, words, &ClanData::ChatData::msg);
  };
  bea->say("ClanChat", {{"msg", "First"}});
  ASSERT_TRUE(comes([&] { return times("First") == 1; }));
  Nets::CLAN_CHATTING().Close();
  bea->say("ClanChat", {{"msg", "Second"}});
  ASSERT_TRUE(beaHears("Second"));
  clan.CheckSocket();
  ASSERT_TRUE(comes([&] { return times("Second") == 1; }));
  EXPECT_EQ(times("First"), 1);
}

TEST_F(ClanScreensTest, ChallengeOfMemberWithoutLineupIsRefused) {
  prepareAccount("Bea", [](PlayerState& account) { account.l_friendly.at(4) = 0; });
  found("Readers", "Bea", {"Rowan"});
  openClan();
  go("MemberTab");
  go(personRow("Bea"));
  go("BattleButton", 3);
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(codeOf(Error::IncompleteLineup)));
}

TEST_F(ClanScreensTest, BanishmentOnOtherPageOpensList) {
  found("Readers", "Bea", {"Rowan"});
  openClan();
  go("Ways/List");
  clan.endMembership();
  back();
  wait();
  EXPECT_EQ(nowView(), View::clan_guest);
}

TEST_F(ClanScreensTest, BanishmentClearsUnreadMark) {
  found("Readers", "Bea", {"Rowan"});
  enterLobby();
  clan.RecvChat("Bea", "Farewell");
  EXPECT_TRUE(isShown("newMarkClan"));
  clan.endMembership();
  go("Menu/Missions");
  back();
  EXPECT_FALSE(isShown("newMarkClan"));
}

TEST_F(ClanScreensTest, ReadingChatClearsMark) {
  found("Readers", "Bea", {"Rowan"});
  enterLobby();
  clan.RecvChat("Bea", "Hello");
  EXPECT_TRUE(isShown("newMarkClan"));
  go("Clan/Button");
  clan.RecvChat("Bea", "Good to see you");
  back();
  wait();
  EXPECT_FALSE(isShown("newMarkClan"));
}

TEST_F(ClanScreensTest, RivalsAnswerAndReportFinds) {
  openClan();
  askToJoin("Marginalia");
  awaitChannel();
  wait(2);
  go("MacroTab");
  const auto heard = [this](ClanData::ChatKind kind) {
    return std::ranges::count(clan.chat_list, kind, &ClanData::ChatData::kind);
  };
  for (int line = 1; line < 40 && heard(ClanData::Event) == 0; ++line) {
    go("MacroChattingScrollContent/1", 0);
    ASSERT_TRUE(comes([&] { return heard(ClanData::General) == line; }));
    pass(2s);
    ASSERT_TRUE(comes([&] { return heard(ClanData::Member) == line; }));
  }
  EXPECT_GE(heard(ClanData::Event), 1) << "another one may follow before the first has arrived";
}

TEST_F(ClanScreensTest, ClansCanReachAttendanceGoal) {
  prepareAccount("Rowan");
  Clan readers = game->clans->found("Readers", "Rowan");
  readers.isOpen = true;
  game->clans->save(readers);
  pass(6 * 24h);
  awaitServersClock();
  for (const Clan& one : game->clans->all())
    EXPECT_GE(game->clans->attendances(one) + 7, clan::attendanceGoal) << one.name;
}

TEST_F(ClanScreensTest, RivalsApplyToNewClan) {
  found("Readers", "Rowan");
  openClan();
  pass(1min);
  awaitServersClock();
  go("Ways/Info");
  go("Person 0");
  EXPECT_EQ(actions(), "Reject, Approve");
  const auto page = findFirst<ClanInfoView>();
  EXPECT_EQ(page->LastLoginText->text(), page->JoinDateText->text());
  go("Button2");

  const auto lookAgain = [this](TimeSpan later = 1min) {
    pass(later);
    awaitServersClock();
    back();
    go("Ways/Info");
  };
  lookAgain();
  const std::string turnedAway = textAt("Person 0");
  go("Person 0");
  go("Button1");
  lookAgain();
  EXPECT_EQ(findAll<ClanPersonRow>().size(), 2u);
  lookAgain(24h);
  EXPECT_EQ(findAll<ClanPersonRow>().size(), 3u);
  EXPECT_NE(textAt("Person 0"), turnedAway);
}
