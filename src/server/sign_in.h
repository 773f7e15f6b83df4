// Who somebody is: the server's side of registering and logging in, and of what players ask about their account.
#pragma once

#include <string>

#include "server/account.h"

class GameServer;

void answerSignIn(GameServer& game);
void answerAccounts(GameServer& game);

// One of the ways to prove oneself: &Account::Proofs::games. This server can ask no service whose a token is, so it
// takes the token itself for the account.
using Proof = std::string Account::Proofs::*;

std::string digestOf(const std::string& secret);
const Account* findAccount(const GameServer& game, Proof proof, const std::string& secret);  // none when nobody has it

// Of a player or a clan: as long as text_length says, and none of its characters is a blank or could be taken for a
// mark in a text.
bool isName(const std::string& name);
