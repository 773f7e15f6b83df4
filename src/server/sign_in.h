// Registration, login, and the requests about a player's account.
#pragma once

#include <string>

#include "server/account.h"

class GameServer;

void registerSignInRequests(GameServer& game);
void registerAccountRequests(GameServer& game);

// `secret` is a guest's id or the token of a sign-in. This server can't ask the sign-in service whose token it is, so
// the token itself identifies the account. Returns nullptr if no account has it, and refuses if the account can't be
// read.
const Account* findAccount(const GameServer& game, const std::string& secret);
std::string digestOf(const std::string& secret);
bool isGuest(const GameServer& game, const std::string& nickname);

// Whether the text can be the name of a player or a clan: with enough letters (rules/names.h), no longer than
// text_length allows, without spaces or invisible characters, and without any that have a meaning in formatted texts.
bool isName(const std::string& name);
