// Operates the client for a script. Steps can be chained: `player.go("Menu/Shop").look("shelves")`. A step that isn't
// possible throws Stuck. Paths are those of engine/ui/press.h. Seconds are the game's real time
// (`gameClock().realTime`), which also passes while the game is paused. Only the frames that `look` saves are drawn.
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
#include "tour/prepared_accounts.h"

class GameServer;

// Closes, one after the other, the popups that have opened by themselves since the login.
void closeLoginPopups(engine::App& app);

// The layout faults in the current picture, a line each, without those that the game intends.
std::vector<std::string> layoutFaults();

class TourDriver {
 public:
  using Condition = std::function<bool()>;
  static constexpr float usualPause = 0.7f;  // seconds; enough for a view to change or a popup to open

  // The date and time at which each script begins.
  static engine::Date firstNoon() { return engine::Date(2026, 6, 10, 12); }

  struct Stuck : std::runtime_error {
    using runtime_error::runtime_error;
  };

  // Pictures are saved as `pictures`, followed by their number and subject; if it is empty, none are saved.
  TourDriver(engine::App& app, GameServer& server, std::string language, engine::Path pictures = {});
  ~TourDriver();

  const std::string& language() const { return language_; }  // "eng"
  static std::string nickname() { return "Rowan"; }

  // Most scripts begin with one of these. `arrive` logs in and ends in the lobby, with an account that is
  // `prepared::regular()` changed by `preparation`. `arriveAmidPopups` doesn't close the popups of the login.
  TourDriver& arrive(const Preparation& preparation = {});
  TourDriver& arriveAmidPopups(const Preparation& preparation = {});
  TourDriver& openScene(const std::string& name);  // "GameStart": the scene in which the program starts
  TourDriver& restart();                           // ends in the start scene, as after a new start of the program
  TourDriver& logInAgain();                        // restarts and ends in the lobby; popups of the login stay open

  // Each of these feeds an input and then waits for `seconds`.
  TourDriver& go(const std::string& path, float seconds = usualPause);
  TourDriver& goWhenPossible(const std::string& path, float seconds = usualPause);
  TourDriver& type(const std::string& path, const std::string& text, float seconds = 0.2f);
  TourDriver& drag(const std::string& path, engine::Vec2 by, float seconds = usualPause);
  TourDriver& back(float seconds = usualPause);  // the back key
  // Holds a press until `letGo`.
  TourDriver& hold(const std::string& path, float seconds);
  TourDriver& letGo(float seconds = usualPause);

  TourDriver& wait(float seconds);
  TourDriver& until(const Condition& condition, float thenSeconds = 0);
  TourDriver& untilShown(const std::string& path, float thenSeconds = usualPause);
  // Waits for messages of a socket. Slows the frames down meanwhile, because the game's virtual clock doesn't wait for
  // sockets.
  TourDriver& awaitMessage(const Condition& condition, float thenSeconds = usualPause);
  TourDriver& untilLoading(float thenSeconds = 0);
  TourDriver& throughLoading(float thenSeconds = 1.5f);  // until the loading panel has come and gone
  TourDriver& awaitFight(float thenSeconds = 0);         // until a battle has loaded and its opening is over
  TourDriver& awaitResult(float thenSeconds = 4);

  // Saves a picture, and logs its layout faults as warnings, which fail the tour.
  TourDriver& look(const std::string& subject);
  TourDriver& expect(bool isSo, const std::string& what);

  // Lets time pass on the wall clock of the client and the server. It starts at `firstNoon`, a Wednesday, and otherwise
  // follows the game's real time.
  TourDriver& passTime(engine::TimeSpan span);
  TourDriver& atServer(const std::function<void(GameServer& game)>& change);
  // Changes any player's account, or creates it as `arrive` does. The client isn't notified.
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
  std::atomic<engine::TimeSpan> skipped_{engine::TimeSpan(0)};  // atomic, as the server's thread reads it, too
};
