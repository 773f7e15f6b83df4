/*
 * Runs a local web server to see which log messages are uploaded and in what form. An upload needs
 * a living ExceptionLogger, a game server address and a matching own server; the first test takes
 * these away one at a time. The second test covers the format of log lines and switching them off.
 */
#include "app/exception_logger.h"
#include "core/base/logger.h"
#include "core/ui/ui_define.h"
#include "engine/net/http.h"
#include "engine/scene/world.h"
#include "game_test.h"
#include "net/credentials.h"
#include "web_server.h"

using namespace engine;

namespace {

struct LoggingTest : GameTest {
  WebServer server{[](const auto&) { return HttpServer::Response{}; }};

  LoggingTest() { Credentials::ownServer = server.address(); }
  // These addresses are static, so they have to be cleared or later tests would inherit them.
  ~LoggingTest() override {
    Credentials::ownServer.clear();
    UIDefine::GAME_SERVER_URL.clear();
    UIDefine::SET_SERVER_URL("");
  }

  // Returns the logs that were sent to the server.
  std::vector<std::string> uploads() {
    // Uploads need a frame to go out. Requests are taken from the server, so each call returns
    // what came since the last one.
    app->frame();
    std::vector<std::string> texts;
    for (const HttpServer::Request& request : server.takeRequests()) {
      EXPECT_EQ(request.path, "/Game/ClientLogWrite");
      texts.push_back(request.form.at(0).second);
    }
    return texts;
  }
};

}  // namespace

TEST_F(LoggingTest, ErrorsAreSentToOwnServerOnly) {
  ExceptionLogger::Instance();
  // No server address is set yet, so this message must not turn up in the first uploads() below.
  logError("too early");
  UIDefine::GAME_SERVER_URL = server.address();
  UIDefine::SET_SERVER_URL("ZQ1");

  logWarning("a warning");
  logInfo("a line");
  // Errors that begin with the quoted word stay here, while the one below, with the quotes further
  // on, is sent.
  logError("\"Stop\" was pressed");
  EXPECT_TRUE(uploads().empty());

  logError("Stop! \"Stop\"");
  // The exception ends inside guarded, which logs it with the given name as its trace.
  guarded("Unit::place", [] { throw std::runtime_error("no room"); });
  const std::vector<std::string> texts = uploads();
  // Stops the test here, as the next lines read both elements.
  ASSERT_EQ(texts.size(), 2u);
  EXPECT_NE(texts[0].find("[Error]Stop! \"Stop\"\ntrace:"), std::string::npos);
  EXPECT_NE(texts[1].find("[Exception]no room\ntrace:Unit::place"), std::string::npos);

  Credentials::ownServer.clear();
  logError("no business of a stranger's");
  EXPECT_TRUE(uploads().empty());

  // With the own server restored, the destroyed logger is the one remaining reason why nothing is
  // sent.
  Credentials::ownServer = server.address();
  destroy(ExceptionLogger::Instance()->object());
  logError("nobody listens");
  EXPECT_TRUE(uploads().empty());
}

TEST_F(LoggingTest, LogLineHasTimeAndSourceLocation) {
  Logger::Warning("{0} of {1}", 3, 12);
  // The line starts with the name of the source file, without its extension, and the method.
  // TestBody is what GoogleTest calls the body of a test.
  EXPECT_EQ(log.count("[logging_test::TestBody("), 1);
  EXPECT_EQ(log.count("3 of 12"), 1);
  Logger::Init(false);
  Logger::Error("{0}", "silent");
  // Logging is switched for the whole program, so it has to be turned on again.
  Logger::Init(true);
  EXPECT_EQ(log.count("silent"), 0);
  // Folders are dropped, and so is everything from the first dot on.
  EXPECT_EQ(Logger::GetClassName("scene/unit.part.cpp"), "unit");
  EXPECT_EQ(Logger::GetClassName("unit"), "unit");
}
