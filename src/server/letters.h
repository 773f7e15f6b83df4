// Gifts in the mailbox, and what the operators write: notices to all, and letters to one.
#pragma once

#include <string>
#include <vector>

#include "data/records/record_types.h"
#include "server/goods.h"

struct Account;
struct GameTables;

// In English when the player's language isn't among them.
const std::string& inLanguageOf(const Account& account, const std::vector<std::string>& texts);

// Of each rank of mods and items, and of sprays, a mail holds one id: the first that the gift names.
void sendGift(Account& account, const GameTables& tables, RecordTypes::Place from, const Goods& gift);
void sendLetter(Account& account, const GameTables& tables, const std::string& subject, const std::string& contents,
                const Goods& gift);
void thankForFirstWeek(Account& account, const GameTables& tables);
