#include "server/community/clans.h"

#include "online_test.h"
#include "server/account.h"
#include "test_clock.h"

using namespace engine;

namespace {

using ClansTest = OnlineTest;

}  // namespace

TEST_F(ClansTest, RivalAttendsFromDayOfJoining) {
  TestClock now(Date(2026, 6, 10, 12));  // a Wednesday
  prepareAccount("Rowan");
  Clan clan = game->clans->found("Readers", "Rowan");
  game->clans->admit(clan, game->rivals.front().nickname);
  EXPECT_EQ(game->clans->attendances(clan), 1);
  EXPECT_EQ(game->clans->missionProgress(clan), 0);
  now = now + std::chrono::days(1);
  EXPECT_EQ(game->clans->attendances(clan), 2);
}
