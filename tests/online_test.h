// Base class for tests of the game with a local server, which runs on its own thread:
//
//   TEST_F(ClanTest, FoundingCostsGold) {
//     logIn("Rowan", [](PlayerState& account) { account.gold = 3000; });
//     EXPECT_TRUE(ask<ClanCreate>("Readers", true).IsSucceed());
//     EXPECT_EQ(stored().gold, 0);
//   }
#pragma once

#include <atomic>
#include <chrono>
#include <thread>

#include "core/ui/popup_message.h"
#include "core/ui/ui_define.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "engine/data/packages.h"
#include "engine/net/server_key.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "game_test.h"
#include "lobby/time_update.h"
#include "lobby/top_panel.h"
#include "login/log_in_handler.h"
#include "login/test_login.h"
#include "net/credentials.h"
#include "net/nets.h"
#include "net/req_key.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "tour/prepared_accounts.h"

struct MessageData;

struct OnlineTest : GameTest {
  OnlineTest() {
    engine::addContentFolders();
    UIDataManager::Instance()->Init();
    HttpAgent::INIT_TIME_CHECK();
    startServer();
  }
  ~OnlineTest() override {
    app.reset();
    stopServer();
    HttpAgent::SESSION.clear();
    ReqKey::AuthKey.clear();
    LogInHandler::otp.clear();
    TimeUpdate::isLoginUpdateComplete = false;
    TopPanel::execNotice = false;
    UIDefine::GAME_SERVER_URL.clear();
    UIDefine::SET_SERVER_URL("");
    engine::setWallClock({});
  }

  // Starts the server. After stopServer(), the new one only has the data saved on the disk.
  void startServer(const std::string& privateKey = "") {
    const engine::Path packages = engine::folders().content / "packages";
    game = std::make_shared<GameServer>(*engine::folderSource((packages / "tables").string()),
                                        engine::folderSource((packages / "battle").string()), folder.path / "server");
    game->allowsDeveloperLogin = true;
    game->dice = Dice(1);
    game->stopwatch = [this] { return seconds.load(); };
    std::vector<LocalServer::Part> parts = LocalServer::partsOf(game);
    for (LocalServer::Part& part : parts)
      if (part.tick) part.tick = [this, tick = part.tick] { ++ticks_, tick(); };
    server = std::make_unique<LocalServer>(std::move(parts), port_, LocalServer::WithoutPort::TakeAnother, privateKey);
    port_ = server->port();
    UIDefine::GAME_SERVER_URL = Credentials::ownServer = server->address() + "/";
    UIDefine::SET_SERVER_URL("");
  }
  void stopServer() {
    server.reset();
    game.reset();
  }

  // Changes an account at the server, or creates it, based on `prepared::regular()`.
  void prepareAccount(const std::string& nickname, const Preparation& preparation = {}) {
    preparation.applyAt(*game, nickname);
  }

  void logIn(const std::string& nickname = "Rowan", const Preparation& preparation = {}) {
    Nets::Reset();
    prepareAccount(nickname, preparation);
    TimeUpdate::isLoginUpdateComplete = false;
    ReqKey::Request("test", [&](const ReqKey&) { TestLogin::Request(nickname); });
    awaitReplies();
    ASSERT_EQ(UserData::Instance()->Nickname, nickname) << log.all() << takeBoxText();
  }

  // Waits until all requests are answered, including those sent because of replies.
  void awaitReplies() {
    EXPECT_TRUE(app->runUntil([] { return !engine::findFirst<HttpAgent>(); }, HttpAgent::longestWait + 10));
  }

  // Sends T::Request(arguments..., callback), ignoring its throttle, and returns the reply. Its error is "none" if
  // there was no reply.
  template <class T, class... Arguments>
  T ask(const Arguments&... arguments) {
    const auto answer = std::make_shared<T>();
    answer->E = "none";
    HttpAgent::TIME_CHECK_CLEAR<T>();
    // Weak, as the reply may come after the test.
    T::Request(arguments..., [asked = std::weak_ptr(answer)](const T& reply) {
      if (const auto waiting = asked.lock()) *waiting = reply;
    });
    awaitReplies();
    return *answer;
  }

  // Runs frames until the condition is true, for messages of a socket, which the game's virtual time doesn't wait for.
  // Returns false after 200 s of the game's time. That is limited to 5 s for each tick of the server, as otherwise
  // minutes of the game would pass when a busy machine delays the server.
  [[nodiscard]] bool comes(const std::function<bool()>& condition) {
    constexpr double longest = 200, mostPerTick = 5;  // seconds of game time
    const double end = engine::gameClock().realTime + longest;
    double limit = 0;
    for (int tick = -1; !condition() && engine::gameClock().realTime < end;) {
      if (const int now = ticks_; now != tick) limit = engine::gameClock().realTime + mostPerTick, tick = now;
      if (server && engine::gameClock().realTime >= limit) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        continue;
      }
      std::this_thread::yield();
      app->frame();
    }
    return condition();
  }

  // Waits until the server has done everything that is due by now.
  void awaitServersClock() const {
    for (const int now = ticks_; ticks_ < now + 2;) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }

  // The server's copy of an account: `stored` has the part that a login sends, `storedAccount` all (server/account.h).
  // They can be read safely between requests, while the server is idle.
  const PlayerState& stored(const std::string& nickname = UserData::Instance()->Nickname) const;
  const Account& storedAccount(const std::string& nickname = UserData::Instance()->Nickname) const;
  // The whole account as JSON, for comparisons.
  std::string storedText(const std::string& nickname = UserData::Instance()->Nickname) const;
  const std::vector<MessageData>& mail() const;
  bool isInBattle() const;  // whether the result of the player's last battle hasn't been reported yet
  void forgetBattle();      // so that the server refuses the battle's report
  // Compares the client's copy of the account with the server's. They could differ, as replies and messages mostly
  // contain only changes.
  void expectAccountsMatch() const;

  // Returns the texts of all open message boxes, a line each, and closes them.
  static std::string takeBoxText() {
    std::string text;
    for (const engine::Ref<PopupMessage>& box : engine::findAll<PopupMessage>()) {
      text += (text.empty() ? "" : "\n") + box->Desc->text();
      engine::destroy(box->object());
    }
    return text;
  }

  std::shared_ptr<GameServer> game;
  std::unique_ptr<LocalServer> server;
  std::atomic<double> seconds = 0;  // time shown by the server's stopwatch

 protected:
  int port_ = 0;

 private:
  std::atomic<int> ticks_ = 0;  // number of ticks of the server so far
};
