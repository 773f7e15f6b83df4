// A player in the lobby, with the real server behind it:
//
//   TEST_F(ShopTest, SellsABall) {
//     enterLobby(prepared::rich());
//     go("Menu/Shop");
//     go("Balls/Buy");
//     look("ball-bought");
//     EXPECT_EQ(stored().ball, 106);
//   }
//
// A test fails when it leaves a warning or an error in the log, unless it has said `expectInLog`.
#pragma once

#include "engine/ui/press.h"
#include "online_test.h"

class ScreenTest : public OnlineTest {
 public:
  ScreenTest();
  void TearDown() override;

  // Logs in as `logIn` does, and opens the lobby with the popups of the login out of the way.
  void enterLobby(const Preparation& preparation = {}, const std::string& nickname = "Rowan");
  // For whoever is logged in. The popups stay.
  void openLobby();

  // Each waits for the server's answers, and then for so many seconds.
  void go(const std::string& button, float seconds = 0.7f);
  void back(float seconds = 0.7f);  // the back key
  void wait(float seconds = 0.7f);

  // Nothing in sight may be at fault (engine/ui/inspect.h). With PICTURES=folder in the environment, what is seen is
  // saved there under the name.
  void look(const std::string& name = "");
  // The log has a line with this text by now, and may have.
  void expectInLog(const std::string& text);

  // Whether an active object has that path, which is read as `press` reads it.
  static bool isShown(const std::string& path);
  // What the first text at or below that path says.
  static std::string textAt(const std::string& path);

 private:
  std::vector<std::string> expectedInLog_;
};
