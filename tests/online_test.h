// The game with the local server behind it, on a thread of its own:
//
//   TEST_F(ShopTest, Sells) {
//     logIn("Rowan", [](PlayerState& account) { account.gold = 500; });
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
#include "server/prepared_accounts.h"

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

  // Anew, it knows only what lies on its disk.
  void startServer(const std::string& privateKey = "") {
    const engine::Path packages = engine::folders().content / "packages";
    game = std::make_shared<GameServer>(*engine::folderSource((packages / "tables").string()),
                                        engine::folderSource((packages / "battle").string()), folder.path / "server");
    game->allowsDeveloperLogin = true;
    game->dice = Dice(1);
    game->stopwatch = [this] { return seconds.load(); };
    std::vector<LocalServer::Part> parts = LocalServer::partsOf(game);
    for (LocalServer::Part& part : parts)
      if (part.tick) part.tick = [this, tick = part.tick] { tick(), ++ticks_; };
    server = std::make_unique<LocalServer>(std::move(parts), port_, LocalServer::WithoutPort::TakeAnother, privateKey);
    port_ = server->port();
    UIDefine::GAME_SERVER_URL = Credentials::ownServer = server->address() + "/";
    UIDefine::SET_SERVER_URL("");
  }
  void stopServer() {
    server.reset();
    game.reset();
  }

  // Changes an account at the server, or makes it: then it begins as `prepared::regular()`.
  void prepareAccount(const std::string& nickname, const Preparation& preparation = {}) {
    preparation.applyAt(*game, nickname);
  }

  void logIn(const std::string& nickname = "Rowan", const Preparation& preparation = {}) {
    Nets::Reset();
    prepareAccount(nickname, preparation);
    TimeUpdate::isLoginUpdateComplete = false;
    ReqKey::Request("test", [&](const ReqKey&) { TestLogin::Request(nickname); });
    settle();
    ASSERT_EQ(UserData::Instance()->Nickname, nickname) << log.all() << boxText();
  }

  // Until all requests are answered, also those that replies send.
  void settle() {
    EXPECT_TRUE(app->runUntil([] { return !engine::findFirst<HttpAgent>(); }));
  }

  // The reply to T::Request(arguments..., callback), whatever its throttle says. "none" is the error when none came.
  template <class T, class... Arguments>
  T ask(const Arguments&... arguments) {
    const auto answer = std::make_shared<T>();
    answer->E = "none";
    HttpAgent::TIME_CHECK_CLEAR<T>();
    T::Request(arguments..., [asked = std::weak_ptr(answer)](const T& reply) {  // the test may be over by then
      if (const auto waiting = asked.lock()) *waiting = reply;
    });
    settle();
    return *answer;
  }

  // For what comes over a socket, which the game's virtual time doesn't wait for. False when it never does. On a busy
  // machine the server may stand still for a second: then the game does so, too, or that would be minutes of play.
  [[nodiscard]] bool comes(const std::function<bool()>& condition) {
    constexpr double mostPerTick = 5;  // seconds of the game
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    double limit = 0;
    for (int tick = -1; !condition() && std::chrono::steady_clock::now() < end;) {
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

  // Until the server's clock has done what is due by now.
  void awaitServersClock() const {
    for (const int now = ticks_; ticks_ < now + 2;) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }

  // As the server has it: what a login tells, or all, which server/account.h names. Between requests the server rests,
  // and the test may look.
  const PlayerState& stored(const std::string& nickname = UserData::Instance()->Nickname) const;
  const Account& storedAccount(const std::string& nickname = UserData::Instance()->Nickname) const;
  std::string storedText(const std::string& nickname = UserData::Instance()->Nickname) const;  // all, to compare it
  const std::vector<MessageData>& mail() const;
  bool isInBattle() const;  // whether the player's last one isn't reported yet
  void forgetBattle();      // so that its report is refused
  // Replies and messages mostly tell changes, so the two ends could drift apart.
  void expectBothEndsAgree() const;

  // Of the message boxes that are open, one a line; they go with it.
  static std::string boxText() {
    std::string text;
    for (const engine::Ref<PopupMessage>& box : engine::findAll<PopupMessage>()) {
      text += (text.empty() ? "" : "\n") + box->Desc->text();
      engine::destroy(box->object());
    }
    return text;
  }

  std::shared_ptr<GameServer> game;
  std::unique_ptr<LocalServer> server;
  std::atomic<double> seconds = 0;  // on the server's stopwatch

 protected:
  int port_ = 0;

 private:
  std::atomic<int> ticks_ = 0;  // of the server's clock
};
