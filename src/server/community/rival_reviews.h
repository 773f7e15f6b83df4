// What the seasoned rivals have written, so that there is something to read, vote on and scan on a machine with one
// player. The same tables give the same reviews.
#pragma once

#include <vector>

#include "server/community/reviews.h"

struct Account;
struct GameTables;

std::vector<Review> makeRivalReviews(const std::vector<Account>& rivals, const GameTables& tables);
// The first of each place in a chain among these heroes, as "4,0,2".
std::string usualChain(const std::vector<int>& heroes, const GameTables& tables);
