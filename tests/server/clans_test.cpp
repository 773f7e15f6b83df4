#include "server/community/clans.h"

#include "community/clan/clan_requests.h"
#include "online_test.h"
#include "rules/clans.h"
#include "rules/errors.h"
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

TEST_F(ClansTest, UnreadableClanKeepsNumberNameAndMembers) {
  prepareAccount("Bea");
  Clan clan = game->clans->found("Readers", "Bea");
  game->clans->save(clan);
  const std::string record = toJson(clan);
  stopServer();
  const Path file = folder.path / "server" / "accounts.sqlite";
  Database(file).write("clans", std::to_string(clan.seq), R"({"seq":"six",)" + record.substr(1));
  startServer();
  logIn("Bea", prepared::rich());
  EXPECT_EQ(ask<ClanCreate>("Writers", true).E, codeOf(Error::InClan));
  EXPECT_EQ(ask<ClanJoin>(1).E, codeOf(Error::InClan));
  logIn("Rowan", prepared::rich());
  EXPECT_EQ(ask<ClanCreate>("Readers", true).E, codeOf(Error::NameTaken));
  EXPECT_TRUE(ask<ClanCreate>("Writers", true).IsSucceed());
  EXPECT_EQ(game->clans->of("Rowan")->seq, clan.seq + 1);
  stopServer();
  Database(file).write("clans", std::to_string(clan.seq), record);
  startServer();
  EXPECT_EQ(game->clans->nameOf("Bea"), "Readers");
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
