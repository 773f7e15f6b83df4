// Finding a party for the conquest, and its room until the game begins.
#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "community/clan/clan_data.h"
#include "conquest_test.h"
#include "core/tables/lang.h"
#include "core/ui/popup.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "data/tables/macro_script.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "heroes/hero_face.h"
#include "lobby/alarms/popup_alarm.h"
#include "modes/war_island/conquest/conquest_main_view.h"
#include "modes/war_island/conquest/conquest_messages.h"
#include "modes/war_island/conquest/conquest_right_panel.h"
#include "modes/war_island/hub/fellowship_button.h"
#include "modes/war_island/hub/war_island_view.h"
#include "rules/errors.h"

using namespace engine;
using namespace std::chrono_literals;
using testing::HasSubstr;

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

TEST_F(ConquestTest, RefusedSearchEnds) {
  party.rank = 1;  // the server refuses this grade as locked
  party.PartySearchStart(2);
  EXPECT_TRUE(comes([this] { return party.NowState == party.None && !isShown("ConquestPartySearchPopup"); }));
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(codeOf(Error::Locked)));
}

TEST_F(ConquestTest, RepeatedJoinShowsNoError) {
  beaSays("ConquestCreate", {{"rank", 0}, {"secret", false}});
  for (int i = 0; i < 2; ++i) Net::WebSocket::ConquestJoin::REQ(0);
  waitForRoom();
  wait();
  getReady();
  EXPECT_FALSE(findFirst<PopupMessage>());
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
