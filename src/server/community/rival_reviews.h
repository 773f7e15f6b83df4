// Reviews by the strongest rivals, so that a single player has something to read, vote on and scan. The same tables
// always give the same reviews.
#pragma once

#include <vector>

#include "server/community/reviews.h"

struct Account;
struct GameTables;

std::vector<Review> makeRivalReviews(const std::vector<Account>& rivals, const GameTables& tables);
// Returns a chain attack of these heroes, as "4,0,2": for each of its places the first hero who can take it, or 0.
std::string usualChain(const std::vector<int>& heroes, const GameTables& tables);
