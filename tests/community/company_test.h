// Rowan in the lobby, and Bea, who has logged in elsewhere.
#pragma once

#include <gmock/gmock.h>

#include "bare_socket.h"
#include "community/chat/chatting_popup_manager.h"
#include "core/tables/lang.h"
#include "core/ui/ui_view_manager.h"
#include "engine/ui/text_input.h"
#include "screen_test.h"

struct CompanyTest : ScreenTest {
  CompanyTest() {
    logIn("Bea", prepared::regular());
    beasAddress = ChattingPopupManager::Instance()->chatAddress;
    HttpAgent::SESSION.clear();  // her session stays
  }

  // "NormalConnect" or "Connect".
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
};
