// Fixture for tests with two players. Rowan plays in this client, from `enterLobby` on. Bea has logged in and can join
// a chat with a bare socket. The clock begins on a Monday. It stands still until the test lets time pass; rivals answer
// only then.
#pragma once

#include <gmock/gmock.h>

#include "bare_socket.h"
#include "community/chat/chatting_popup_manager.h"
#include "core/tables/lang.h"
#include "engine/ui/text_input.h"
#include "lobby/ui_view_manager.h"
#include "screen_test.h"
#include "test_clock.h"

struct TwoPlayersTest : ScreenTest {
  TwoPlayersTest() {
    logIn("Bea", prepared::regular());
    beasAddress = ChattingPopupManager::Instance()->chatAddress;
    HttpAgent::SESSION.clear();  // Bea's session at the server persists
  }

  void pass(engine::TimeSpan span) { now = now + span; }

  // `channel`: "NormalConnect" for the world chat, "Connect" for the clan chat.
  void beaEnters(const char* channel) {
    bea = std::make_unique<BareSocket>(beasAddress);
    ASSERT_TRUE(comes([this] { return bea->socket.isOpen(); }));
    bea->say(channel, {{"nickname", "Bea"}});
    ASSERT_TRUE(beaHears(channel));
  }
  bool beaHears(const std::string& words) {
    return comes([&] { return bea->heard.find(words) != std::string::npos; });
  }

  static engine::TextInput& field(const std::string& path) {
    return *engine::findShown(path)->get<engine::TextInput>();
  }
  static View nowView() { return UIViewManager::Instance()->NowView(); }

  std::string beasAddress;
  std::unique_ptr<BareSocket> bea;
  TestClock now{engine::Date(2027, 3, 1, 9)};
};
