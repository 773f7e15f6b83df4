// The banner card that shows a player to others.
#pragma once

#include <string>

struct Account;
class GameServer;

// Returns "banner;clan;nickname;figure or date on the banner".
std::string bannerCard(const GameServer& game, const Account& player, int banner);
