#include "server/play_test.h"

#include "server/account.h"

Foes PlayTest::foes() const { return foesInRound(game->tables, storedAccount().battle->progress); }
