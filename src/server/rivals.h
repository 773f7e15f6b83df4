// The players of the house, so that the league is alive on a machine with one player.
#pragma once

#include "server/account.h"

std::vector<Account> makeRivals(const GameTables& tables);
