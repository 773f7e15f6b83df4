#include "server/community/clans.h"

#include "online_test.h"
#include "rules/clans.h"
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

TEST_F(ClansTest, FullClanKeepsApplicantsWaiting) {
  Clan clan = game->clans->found("Readers", "Rowan");
  clan.isOpen = true;
  clan.members.resize(clan::mostMembers);
  clan.waiting.push_back({"Bea", Date::utcNow()});
  EXPECT_FALSE(game->clans->answerApplicants(clan));
  clan.members.pop_back();
  EXPECT_TRUE(game->clans->answerApplicants(clan));
}
