// Base class for tests of screens, with a player in the lobby and a real server:
//
//   TEST_F(ShopTest, OpensABall) {
//     enterLobby([](PlayerState& account) { account.ball = 3; });
//     go("Shop");
//     go("NormalBallButton");
//     go("OpenButton", 12);
//     look("ball-opened");
//     EXPECT_EQ(stored().ball, 2);
//   }
//
// A test fails if it logs a warning or an error, except those named by `expectInLog`.
#pragma once

#include "engine/ui/press.h"
#include "online_test.h"

class ScreenTest : public OnlineTest {
 public:
  ScreenTest();
  void TearDown() override;

  // Logs in as `logIn` does, opens the lobby and closes the popups of the login.
  void enterLobby(const Preparation& preparation = {}, const std::string& nickname = "Rowan");
  // Opens the lobby for the player who is logged in. Doesn't close the popups.
  void openLobby();

  // These wait for the server's replies, and then for some seconds.
  void go(const std::string& button, float seconds = 0.7f);
  void back(float seconds = 0.7f);  // the back key
  void wait(float seconds = 0.7f);

  // Expects no layout faults in the current picture (engine/ui/inspect.h). With PICTURES=folder in the environment,
  // also saves it under that name.
  void look(const std::string& name = "");
  // Expects that the log has a line with this text, and accepts it.
  void expectInLog(const std::string& text);

  // Whether there is an active object with that path, as in engine/ui/press.h.
  static bool isShown(const std::string& path);
  // Returns the first text at or below that path.
  static std::string textAt(const std::string& path);

 private:
  std::vector<std::string> expectedInLog_;
};
