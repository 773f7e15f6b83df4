#include "online_test.h"

#include "server/account.h"

const PlayerState& OnlineTest::stored(const std::string& nickname) const { return storedAccount(nickname); }

const Account& OnlineTest::storedAccount(const std::string& nickname) const {
  return game->accounts.all().at(nickname);
}
