// Plays the client as a script says. Steps can be chained: `player.go("Menu/Shop").look("shelves")`. A step that isn't
// possible throws Stuck. Paths are those of engine/ui/press.h. Seconds are the game's real time
// (`gameClock().realTime`), which also passes in a pause; only the frames that `look` saves are drawn.
#pragma once

#include <atomic>
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "engine/app/app.h"
#include "engine/base/date.h"
#include "engine/base/files.h"
#include "server/prepared_accounts.h"

class GameServer;

// Closes, one after the other, the popups that have opened by themselves since the login.
void closeLoginPopups(engine::App& app);

// The layout faults in the current picture, a line each, without those that the game intends.
std::vector<std::string> layoutFaults();

class TourDriver {
 public:
  using Condition = std::function<bool()>;
  static constexpr float usualPause = 0.7f;  // seconds, in which a view has turned or a box has opened

  // When each script begins.
  static engine::Date firstNoon() { return engine::Date(2026, 6, 10, 12); }

  struct Stuck : std::runtime_error {
    using runtime_error::runtime_error;
  };

  // Pictures are saved as `pictures`, followed by their number and subject; if it is empty, none are saved.
  TourDriver(engine::App& app, GameServer& server, std::string language, engine::Path pictures = {});
  ~TourDriver();

  const std::string& language() const { return language_; }  // "eng"
  static std::string nickname() { return "Rowan"; }

  // A script begins with one of these. `arrive` ends in the lobby, with an account that is `prepared::regular()` and
  // then this; `arriveAmidPopups` leaves open what the login has opened.
  TourDriver& arrive(const Preparation& preparation = {});
  TourDriver& arriveAmidPopups(const Preparation& preparation = {});
  TourDriver& openScene(const std::string& name);  // "GameStart" is the first start on this device
  TourDriver& restart();                           // to the start scene, as after a new start of the program
  TourDriver& logInAgain();                        // restarts and ends in the lobby, with what the login has opened

  // Each is followed by so many seconds.
  TourDriver& go(const std::string& path, float seconds = usualPause);
  TourDriver& goWhenPossible(const std::string& path, float seconds = usualPause);
  TourDriver& type(const std::string& path, const std::string& text, float seconds = 0.2f);
  TourDriver& drag(const std::string& path, engine::Vec2 by, float seconds = usualPause);
  TourDriver& back(float seconds = usualPause);  // the back key
  // The finger stays down until `letGo`.
  TourDriver& hold(const std::string& path, float seconds);
  TourDriver& letGo(float seconds = usualPause);

  TourDriver& wait(float seconds);
  TourDriver& until(const Condition& condition, float thenSeconds = 0);
  TourDriver& untilShown(const std::string& path, float thenSeconds = usualPause);
  // For what comes over a socket, which the game's own time doesn't wait for.
  TourDriver& hear(const Condition& condition, float thenSeconds = usualPause);
  TourDriver& untilLoading(float thenSeconds = 0);
  TourDriver& throughLoading(float thenSeconds = 1.5f);  // until the loading panel has come and gone
  TourDriver& awaitFight(float thenSeconds = 0);         // through the loading of a battle, if any, and its opening
  TourDriver& awaitResult(float thenSeconds = 4);

  // Saves a picture, and logs its layout faults as warnings, which fail the tour.
  TourDriver& look(const std::string& subject);
  TourDriver& expect(bool isSo, const std::string& what);

  // The server's calendar begins at `firstNoon`, a Wednesday, and goes with the game's real time.
  TourDriver& passTime(engine::TimeSpan span);
  TourDriver& atServer(const std::function<void(GameServer& game)>& change);
  // Changes anybody's account, or makes it as `arrive` does. The client isn't told.
  TourDriver& prepareAccount(const std::string& nickname, const Preparation& preparation = {});

  engine::App& app() { return app_; }

 private:
  TourDriver& did(const std::string& problem, float seconds);
  bool run(const Condition& condition, float atMostSeconds);

  engine::App& app_;
  GameServer& server_;
  const std::string language_;
  const engine::Path pictures_;
  int taken_ = 0;
  std::atomic<engine::TimeSpan> skipped_{engine::TimeSpan(0)};  // the server's thread reads it too
};
