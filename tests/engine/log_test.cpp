#include "engine/base/log.h"

#include <gtest/gtest.h>

#include <string>
#include <thread>

using namespace engine;

TEST(Log, ListenersRunOnTheMainThread) {
  std::vector<std::string> heard;
  const int listener = addLogListener([&heard](std::string_view text, std::string_view where, LogLevel) {
    heard.push_back(std::string(text) + " at " + std::string(where));
    logInfo("what a listener says, none is told");
  });
  setLogOutput(false);
  std::thread([] { log(LogLevel::Error, "out of paper", "the printer"); }).join();
  EXPECT_TRUE(heard.empty());
  forwardThreadLogLines();
  log(LogLevel::Log, "done", "the desk");
  EXPECT_EQ(heard, (std::vector<std::string>{"out of paper at the printer", "done at the desk"}));
  setLogOutput(true);
  removeLogListener(listener);
}
