#include "server/play_test.h"

#include "server/account.h"

const Foes& PlayTest::foes() const { return storedAccount().battle->foes; }
