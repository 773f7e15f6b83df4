#include "server/local_server.h"

#include <gtest/gtest.h>

using namespace engine;

// Two clients may run on one machine.
TEST(LocalServer, TakesAnotherPortWhenItsOwnIsInUse) {
  const LocalServer first({}, 0);
  const int taken = std::stoi(first.address().substr(first.address().rfind(':') + 1));
  const LocalServer second({}, taken);
  EXPECT_NE(second.address(), first.address());
}
