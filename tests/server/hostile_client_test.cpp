// The server refuses requests that only a modified client sends.
#include "community/clan/clan_requests.h"
#include "data/player/hero_requests.h"
#include "data/player/lineup_requests.h"
#include "engine/base/bytes.h"
#include "events/event_requests.h"
#include "heroes/hero/build_request.h"
#include "lobby/lobby_requests.h"
#include "modes/campaign/league/league_requests.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "play_test.h"
#include "research/research_requests.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/sign_in.h"
#include "shop/shop_requests.h"
#include "tutorial/tutorial_requests.h"

using namespace engine;

namespace {

struct HostileClientTest : PlayTest {
  HostileClientTest() {
    logIn("Rowan", [this](Account& account) {
      clearUpTo(account, 1);
      account.gold = account.chip = 1'000'000;
    });
  }

  // Sends the form once for each invalid number, as the value of `field`. Each must be refused.
  template <class T>
  void expectRefusals(const Form& form, const char* field) {
    for (const char* wild : {"-1", "-2147483648", "2147483647", "4294967297", "x"}) {
      Form sent = form;
      sent.fields.emplace_back(field, wild);
      const std::string before = storedText();
      bool isRefused = false;
      HttpAgent::NEW()->Request<T>(sent, [&](const T& reply) { isRefused = !reply.IsSucceed(); });
      awaitReplies();
      takeBoxText();
      EXPECT_TRUE(isRefused && storedText() == before) << HttpAgent::NAME<T>() << " " << field << "=" << wild;
    }
  }
};

}  // namespace

TEST_F(HostileClientTest, InvalidNumbersAreRefused) {
  ask<SummonInit>(1);
  expectRefusals<SummonInit>({}, "summon_rank");
  expectRefusals<FellowshipReward>({}, "kind");
  expectRefusals<HeroUpgrade>({{"hero_id", 1}, {"new_tech", 2}}, "new_rank");
  expectRefusals<HeroOverclock>({{"hero_id", 1}, {"new_rank", 3}}, "new_tech");
  expectRefusals<HeroEquipSkin>({{"hero_id", 1}}, "skin_id");
  expectRefusals<HeroEquipSpray>({{"hero_id", 1}}, "spray_id");
  expectRefusals<ModEquip>({{"hero_id", 1}, {"mod_id", 101}}, "mod_index");
  expectRefusals<ItemEquip>({{"hero_id", 1}}, "item_id");
  expectRefusals<HeroEquipBuild>({{"hero_id", 1}, {"item_id", 101}}, "m0");
  expectRefusals<HeroEquipBuild>({{"hero_id", 1}}, "item_id");
  expectRefusals<HeroExplorationStart>({{"hero_id", 1}}, "distance");
  expectRefusals<HeroExplorationEnd>({}, "number");
  expectRefusals<HeroSetFormation>({{"formation", 0}}, "kind");
  expectRefusals<HeroSetFormation>({{"kind", 1}}, "formation");
  expectRefusals<StageUpgrade>({}, "stage_id");
  expectRefusals<StageWeeklyMissionReward>({}, "npc");
  expectRefusals<LeagueReward>({}, "box");
  expectRefusals<MissionReward>({}, "number");
  expectRefusals<MessageRecv>({}, "seq");
  expectRefusals<ResearchReward>({}, "research_id");
  expectRefusals<EventWordExchange>({}, "index");
  expectRefusals<TutorialPlay>({{"play_id", 1}}, "select");
}

TEST_F(HostileClientTest, InvalidUtf8IsRefused) {
  ask<ClanCreate>("Readers", true);
  for (const char* broken : {"\xFF\xFE", "cut \xEB\xA7", "\xC0\xAF", "\xED\xA0\x80"})
    EXPECT_TRUE(refuses<ClanChangeMsg>(Error::BadRequest, broken)) << broken;
}

TEST_F(HostileClientTest, BattleLogLimits) {
  ask<StageStart>(1);
  Log endless = Log::ofFiveHeroes();
  endless.line(0, 1, std::string(5 << 20, '0'));
  UIDataManager::Instance()->battleLog = endless.text;
  EXPECT_TRUE(refuses<StageEnd>(Error::ForgedPacket));

  const int honest = win(1, Log::ofFiveHeroes()).c_s_r.u_s;
  Log crowd = Log::ofFiveHeroes();
  for (int name = 10; name < 50; ++name) crowd.line(name, 39, "1,3,1,0");
  EXPECT_EQ(win(1, crowd).c_s_r.u_s, honest) << "five heroes score, and no more";

  Log supplies = Log::ofFiveHeroes();
  for (int box = 0; box < 100; ++box) supplies.line(99, 36, "9");
  EXPECT_LT(win(1, supplies).r_gold, 20'000) << "the boxes of a battle that can be there";
}

TEST_F(HostileClientTest, MailExpiresWithoutTimeUpdate) {
  const std::int64_t gift = mail().at(0).seq;
  now = now + std::chrono::days(31);
  EXPECT_TRUE(refuses<MessageRecv>(Error::NotFound, gift, RecordTypes::Place::EventWord, ""));
  EXPECT_EQ(ask<MessageRecvAll>().r_gold, 0);
}
