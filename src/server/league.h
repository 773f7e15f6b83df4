// What happens to a player's standing in the league outside a reported battle.
#pragma once

#include "engine/base/date.h"

class GameServer;
struct Account;

// A league battle that is still open when the player does something else was left, and is lost.
void forfeitLeagueBattle(Account& account);
// One more first place, and the day of the latest for the banner that tells it.
void crownLeader(Account& account, engine::Date day);
// Pays for the points of the week that has ended, of which some then fade.
void settleLeagueWeek(const GameServer& game, Account& account);
