#include "server/community/clans.h"

#include "online_test.h"
#include "server/account.h"

using namespace engine;

namespace {

using ClansTest = OnlineTest;

}  // namespace

TEST_F(ClansTest, AfterARepairWhoIsGoneHasLeftAndNobodyIsInTwo) {
  Date now(2026, 6, 10, 12);
  setWallClock([&now] { return now; });
  for (const char* const player : {"Rowan", "Bea"}) prepareAccount(player);
  const auto found = [&](const std::string& name, const std::vector<std::string>& people) {
    now = now + std::chrono::hours(1);
    Clan clan = game->clans->found(name, people.front());
    for (std::size_t i = 1; i < people.size(); ++i) game->clans->admit(clan, people[i]);
    game->clans->save(clan);
  };
  found("Readers", {"Rowan", "Bea", "Nobody"});
  found("Writers", {"Nobody", "Bea"});
  found("Deserted", {"Nobody"});
  stopServer();
  startServer();
  std::map<std::string, std::string> masters;
  for (const Clan& clan : game->clans->all()) masters[clan.name] = clan.master;
  EXPECT_EQ(masters["Readers"], "Rowan");
  EXPECT_EQ(masters["Writers"], "Bea");
  EXPECT_FALSE(masters.contains("Deserted"));
  EXPECT_EQ(game->clans->nameOf("Rowan"), "Readers");
  EXPECT_EQ(game->clans->nameOf("Bea"), "Writers");
  EXPECT_EQ(game->clans->nameOf("Nobody"), "");
  stopServer();  // it reads the clock to its end
}

TEST_F(ClansTest, ARivalAttendsFromTheDayOnWhichHeJoins) {
  Date now(2026, 6, 10, 12);  // a Wednesday
  setWallClock([&now] { return now; });
  prepareAccount("Rowan");
  Clan clan = game->clans->found("Readers", "Rowan");
  game->clans->admit(clan, game->rivals.front().nickname);
  EXPECT_EQ(game->clans->attendances(clan), 1);
  EXPECT_EQ(game->clans->missionProgress(clan), 0);
  now = now + std::chrono::days(1);
  EXPECT_EQ(game->clans->attendances(clan), 2);
  stopServer();  // it reads the clock to its end
}
