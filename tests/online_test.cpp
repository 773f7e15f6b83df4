#include "online_test.h"

#include "data/player/feats.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "research/research_script.h"
#include "server/account.h"
#include "tutorial/click_school_script.h"

using namespace engine;

const PlayerState& OnlineTest::stored(const std::string& nickname) const { return storedAccount(nickname); }

const Account& OnlineTest::storedAccount(const std::string& nickname) const {
  return game->accounts.all().at(nickname);
}

std::string OnlineTest::storedText(const std::string& nickname) const {
  return engine::toJson(storedAccount(nickname));
}

const std::vector<MessageData>& OnlineTest::mail() const { return storedAccount().mail; }

bool OnlineTest::isInBattle() const { return storedAccount().battle.has_value(); }

void OnlineTest::forgetBattle() {
  prepareAccount(UserData::Instance()->Nickname, [](Account& account) { account.battle.reset(); });
}

void OnlineTest::expectAccountsMatch() const {
  const UserData& user = *UserData::Instance();
  const UserRecord& record = *UserRecord::Instance();
  const Account& account = storedAccount();
  EXPECT_EQ((std::array{user.Gold, user.Chip, user.Ball, user.BallSuper, user.Exp}),
            (std::array{account.gold, account.chip, account.ball, account.ball_super, account.exp}));
  const auto same = [](const UserData::Counts& held, const std::vector<OwnedInfo>& owned) {
    return held.size() == owned.size() &&
           std::ranges::all_of(held, [&](const auto& one) { return Account::count(owned, one.first) == one.second; });
  };
  EXPECT_TRUE(same(user.GetAllMods(), account.mod_info));
  EXPECT_TRUE(same(user.GetAllItems(), account.item_info));
  EXPECT_TRUE(same(user.GetAllSprays(), account.spray_info));
  for (const auto& hero : HeroData::GET_HERO_DATAS()) EXPECT_EQ(hero->IsOwn, account.findHero(hero->ID()) != nullptr);
  EXPECT_EQ(toJson<RecordInfo>(record), toJson(account.record_info));
  EXPECT_EQ(toJson<SchoolInfo>(record), toJson(account.school_record_info));

  const Feats here = record.feats(), there = account.feats(game->tables);
  for (const auto& lesson : ClickSchoolScript::GET_LIST())
    EXPECT_EQ(lesson->progress(here), lesson->progress(there)) << lesson->id;
  for (const auto& goal : ResearchScript::GET_LIST())
    EXPECT_EQ(goal->progress(here), goal->progress(there)) << goal->ID;
}
