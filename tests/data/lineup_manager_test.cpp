/*
 * Tests how LineupManager turns a player's changes into requests and applies them once a reply
 * accepts them. A local web server answers each request with the error 7, so a request by itself
 * doesn't alter a lineup; a test that wants the change passes a reply to Replied. A typical step
 * is enter(), a call on the manager, then asked(), which runs one frame and empties the server's
 * list of requests.
 */
#include "data/player/lineup_manager.h"
#include "core/ui/ui_define.h"
#include "data/player/lineup_requests.h"
#include "player_test.h"
#include "web_server.h"

using namespace engine;

namespace {

struct LineupTest : PlayerTest {
  LineupManager& lineups = *LineupManager::Instance();
  const LineupManager::KIND world = LineupManager::WORLD;
  WebServer server{[](const auto&) { return HttpServer::Response{.body = R"({"E":"7"})"}; }};

  LineupTest() {
    Lang::Instance()->init();
    UIDefine::URL_GAME = server.address();
  }
  ~LineupTest() override { UIDefine::URL_GAME.clear(); }

  // Returns the requests that the server has received since the last call.
  std::string asked() {
    HttpAgent::INIT_TIME_CHECK();
    app->frame();
    std::string requests;
    for (const HttpServer::Request& request : server.takeRequests()) requests += request.body;
    return requests;
  }
  void enter(const LineupManager::Ids& world_lineup, const std::string& chainAttack = "0,0,0") {
    lineups.Init({0, 2}, {chainAttack}, {}, world_lineup, {}, {}, {}, {}, {}, {});
  }
  LineupManager::Ids heroes() {
    LineupManager::Ids ids;
    for (const auto& hero : lineups.GetLineup(world, false)) ids.push_back(hero ? hero->ID() : 0);
    return ids;
  }
};
using Ids = LineupManager::Ids;

}  // namespace

TEST_F(LineupTest, LineupChangesAfterServerReply) {
  login();
  enter({1, 2, 3, 4, 5});
  // The arguments name the slot, the hero it is believed to hold and the new one. The request
  // carries the whole lineup, and as the server refuses it, the next call starts from 1 to 5
  // again.
  lineups.SetLineup(world, 2, 3, 9, {});
  EXPECT_EQ(asked(), http::writeForm({{"kind", "1"}, {"lineup", "1,2,9,4,5"}, {"chain_attack", "0,0,0"}}));
  lineups.SetLineup(world, 2, 3, 5, {});
  EXPECT_NE(asked().find(http::urlEncoded("1,2,5,4,3")), std::string::npos) << "two change places";
  lineups.SetLineup(world, 2, 7, 9, {});
  EXPECT_EQ(asked(), "") << "the slot holds another hero by now";
  EXPECT_EQ(heroes(), (Ids{1, 2, 3, 4, 5}));

  HeroSetLineup reply;
  reply.kind = world;
  reply.E = "7";
  int succeeded = 0;
  lineups.Replied(reply.kind, reply, [&] { ++succeeded; });
  EXPECT_EQ(heroes(), (Ids{1, 2, 3, 4, 5}));
  reply.E = "0";
  // Members that the reply doesn't set are 0, so slots 2 to 4 become free.
  std::tie(reply.member1, reply.member2, reply.chain_attack) = std::tuple(6, 7, "7,6,0");
  lineups.Replied(reply.kind, reply, [&] { ++succeeded; });
  EXPECT_EQ(succeeded, 1);
  EXPECT_EQ(heroes(), (Ids{6, 7, 0, 0, 0}));
  EXPECT_EQ(lineups.GetChainAttackers(world), (Ids{7, 6, 0}));
  EXPECT_EQ(lineups.GetLineupIndex(world, 7), 1);
  EXPECT_TRUE(lineups.GetLineup(world, true).empty());

  lineups.SetLineup(world, 4, 0, 7, {});
  EXPECT_EQ(asked(), "") << "the hero stands in another slot already";
}

// With Exp 50 formation 2 is allowed and 3 is not. The refusal comes at once and sends nothing, so
// only formation 2 appears in the request.
TEST_F(LineupTest, FormationsAreLimitedBySync) {
  user.Exp = 50;
  int refused = 0;
  const auto result = [&](bool succeeded) { refused += !succeeded; };
  lineups.SetFormation(world, 3, result);
  EXPECT_EQ(refused, 1);
  lineups.SetFormation(world, 2, result);
  EXPECT_EQ(refused, 1);
  EXPECT_EQ(asked(), "kind=1&formation=2");
}

TEST_F(LineupTest, ChainAttacksAreChosenIfAHeroCanStart) {
  login();
  const auto canBegin = [](const auto& row) { return row->chain_kind == Unit::CHAIN_KIND::FIRST; };
  const auto& units = StageUnitScript::GET_LIST();
  const int hero = (*std::ranges::find_if(units, canBegin))->id;
  // Rank 30 is the limit: at 29 nothing is sent even though the hero could start a chain, and at
  // 30 a request goes out unless a choice such as 1,0,0 is already stored.
  HeroData::INIT({{.id = hero, .r = 29}}, {});
  enter({0, hero, 999});
  EXPECT_EQ(log.count("names hero 999"), 1);
  EXPECT_EQ(lineups.GetLineup(world, 2), nullptr);
  EXPECT_EQ(asked(), "");
  HeroData::INIT({{.id = hero, .r = 30}}, {});
  enter({0, hero}, "1,0,0");
  EXPECT_EQ(asked(), "");
  enter({0, hero});
  EXPECT_TRUE(asked().starts_with("chain_attack="));
  enter({0, hero}, "");
  EXPECT_NE(asked(), "") << "without a text nobody is chosen";
  EXPECT_EQ(lineups.GetChainAttackers(world), (Ids{0, 0, 0}));
}

// The hero takes the first free slot, 2 of the world lineup and 0 of the conquest lineup. The
// second call must not place it again, so conquest slot 1 stays null. COMPETITION and PLUG are
// left alone.
TEST_F(LineupTest, FirstHeroJoinsEditableLineups) {
  login();
  enter({1, 2, 0, 4, 5});
  lineups.SetLineupForTutorial(9);
  lineups.SetLineupForTutorial(9);  // as when the tutorial is restarted
  EXPECT_TRUE(HeroData::GET(9)->IsOwn);
  EXPECT_EQ(heroes(), (Ids{1, 2, 9, 4, 5}));
  EXPECT_EQ(lineups.GetLineupIndex(LineupManager::CONQUEST, 9), 0);
  EXPECT_EQ(lineups.GetLineup(LineupManager::CONQUEST, 1), nullptr);
  EXPECT_EQ(lineups.GetLineupIndex(LineupManager::COMPETITION, 9), -1);
  EXPECT_EQ(lineups.GetLineupIndex(LineupManager::PLUG, 9), -1);
}

TEST_F(LineupTest, EnemyLineupAndLeagueRest) {
  loadTables();
  using ENEMY = LineupManager::ENEMY;
  lineups.ClearEnemy(ENEMY::LEAGUE);
  lineups.SetEnemyLineup(ENEMY::LEAGUE, "Ash", std::vector<HeroInfo>(5, {.id = 1, .r = 7}), 3, "1,2,3");
  EXPECT_EQ(lineups.GetCompletedEnemyLineup(ENEMY::LEAGUE).at(4)->Rank, 7);
  // Clearing removes the name and the heroes but keeps the chain attack, which is still 1,2,3
  // afterwards.
  lineups.ClearEnemy(ENEMY::LEAGUE);
  EXPECT_EQ(lineups.GetEnemyNickname(ENEMY::LEAGUE), "");
  EXPECT_TRUE(lineups.GetCompletedEnemyLineup(ENEMY::LEAGUE).empty());
  EXPECT_EQ(lineups.GetEnemyChainAttack(), (Ids{1, 2, 3}));

  // The result has five places: further ids are dropped, and missing ones become 0. The second
  // call replaces the first, so 3 no longer rests.
  EXPECT_EQ(lineups.SetLeagueRest("1,2,3,4,5,6,7"), (Ids{1, 2, 3, 4, 5}));
  EXPECT_EQ(lineups.SetLeagueRest("7,9"), (Ids{7, 9, 0, 0, 0}));
  EXPECT_TRUE(lineups.IsLeagueRest(9));
  EXPECT_FALSE(lineups.IsLeagueRest(3));
}
