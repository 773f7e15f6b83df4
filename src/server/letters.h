// Sends mail with gifts, and letters in the name of the game's operators.
#pragma once

#include <string>
#include <vector>

#include "data/records/record_types.h"
#include "server/goods.h"

struct Account;
struct GameTables;

// Returns the text in the player's language, or in English if that language is missing.
const std::string& inLanguageOf(const Account& account, const std::vector<std::string>& texts);

// Sends a gift by mail. A mail has room for one mod and one item of each rank, and for one spray: the first in the
// gift, in any number.
void sendGift(Account& account, const GameTables& tables, RecordTypes::Place from, const Goods& gift);
void sendLetter(Account& account, const GameTables& tables, const std::string& subject, const std::string& contents,
                const Goods& gift);
void thankForFirstWeek(Account& account, const GameTables& tables);
