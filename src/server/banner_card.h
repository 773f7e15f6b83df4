// How a player is shown to others.
#pragma once

#include <string>

struct Account;
class GameServer;

// "banner;clan;nickname;what that banner tells"
std::string bannerCard(const GameServer& game, const Account& player, int banner);
