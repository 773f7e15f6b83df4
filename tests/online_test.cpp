#include "online_test.h"

#include "server/account.h"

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
