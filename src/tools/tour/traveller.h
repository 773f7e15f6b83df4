// The hand and the eye of the tour. Steps can be chained: `player.go("Menu/Shop").look("shelves")`. One that isn't
// possible ends the road. Paths are those of engine/ui/press.h. Seconds are the player's: they pass in a pause too, and
// cost no more than their frames, of which only those are drawn that are looked at.
#pragma once

#include <atomic>
#include <functional>
#include <stdexcept>
#include <string>

#include "core/base/game_object.h"
#include "engine/app/app.h"
#include "engine/base/date.h"
#include "engine/base/files.h"
#include "server/prepared_accounts.h"

class GameServer;

class Traveller {
 public:
  using Condition = std::function<bool()>;
  static constexpr float usualPause = 0.7f;  // seconds, in which a view has turned or a box has opened

  // When every road begins, where the tour has a server of its own.
  static engine::Date firstNoon() { return engine::Date(2026, 6, 10, 12); }

  struct Stuck : std::runtime_error {
    using runtime_error::runtime_error;
  };
  // The road asks of the server what only the tour's own allows.
  struct NotWithThisServer : std::runtime_error {
    using runtime_error::runtime_error;
  };

  // Pictures are saved under the given path, to which their number and subject are added. Without a server of its own,
  // it plays against the one of the deployment.
  Traveller(engine::App& app, GameServer* ownServer, std::string language, engine::Path pictures);
  ~Traveller();

  const std::string& language() const { return language_; }  // "eng"
  const std::string& nickname() const { return nickname_; }  // "Rowan", with a number on another's server

  // A road begins with one of these. `arrive` ends in the lobby, with an account that is `prepared::regular()` and then
  // this; `arriveAmidPopups` leaves open what the login has opened.
  Traveller& arrive(const Preparation& preparation = {});
  Traveller& arriveAmidPopups(const Preparation& preparation = {});
  Traveller& openScene(const std::string& name);  // "GameStart" is the first start on this device
  Traveller& restart();                           // as a program that starts anew

  // Each is followed by so many seconds.
  Traveller& go(const std::string& path, float seconds = usualPause);
  Traveller& goWhenPossible(const std::string& path, float seconds = usualPause);
  Traveller& type(const std::string& path, const std::string& text, float seconds = 0.2f);
  Traveller& drag(const std::string& path, engine::Vec2 by, float seconds = usualPause);
  Traveller& back(float seconds = usualPause);  // the back key
  // The finger stays down until `letGo`.
  Traveller& hold(const std::string& path, float seconds);
  Traveller& letGo(float seconds = usualPause);

  Traveller& wait(float seconds);
  Traveller& until(const Condition& condition, float thenSeconds = 0);
  Traveller& untilShown(const std::string& path, float thenSeconds = usualPause);
  // For what comes over a socket, which the game's own time doesn't wait for.
  Traveller& hear(const Condition& condition, float thenSeconds = usualPause);
  Traveller& untilLoading(float thenSeconds = 0);
  Traveller& throughLoading(float thenSeconds = 1.5f);  // until the loading panel has come and gone
  Traveller& awaitFight(float thenSeconds = 0);         // through the loading of a battle, if any, and its opening
  Traveller& awaitResult(float thenSeconds = 4);

  // Saves a picture. What a player would stumble on in it goes to the log, and so fails the tour.
  Traveller& look(const std::string& subject);
  Traveller& expect(bool isSo, const std::string& what);

  // These need the tour's own server. Its calendar begins on Wednesday, 10 June 2026, at noon in UTC, and goes with the
  // player's seconds.
  Traveller& passTime(engine::TimeSpan span);
  Traveller& atServer(const std::function<void(GameServer& game)>& change);
  // Changes anybody's account, or makes it as `arrive` does. The client isn't told.
  Traveller& prepareAccount(const std::string& nickname, const Preparation& preparation = {});

  engine::App& app() { return app_; }

  // Another's server goes by the true time, which the player's seconds must not outrun, unless it has nothing to time.
  void keepPace() const;
  bool mayOutrunServer = false;

 private:
  Traveller& did(const std::string& problem, float seconds);
  bool run(const Condition& condition, float atMostSeconds);
  GameServer& ownServer() const;
  void sendAccount(const Preparation& preparation);

  engine::App& app_;
  GameServer* const ownServer_;
  const std::string language_, nickname_;
  const engine::Path pictures_;
  int taken_ = 0;
  std::atomic<engine::TimeSpan> skipped_{engine::TimeSpan(0)};  // the server's thread reads it too
  const std::chrono::steady_clock::time_point began_ = std::chrono::steady_clock::now();
};
