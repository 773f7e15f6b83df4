// Fixture for the conquest's screens against the real server. Bea is a second player on a bare socket.
#pragma once

#include <gmock/gmock.h>

#include "bare_socket.h"
#include "lobby/ui_view_manager.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "screen_test.h"
#include "server/account.h"
#include "server/play_test.h"

struct ConquestTest : ScreenTest {
  static constexpr int gold = 100'000, fee = 2000;

  ~ConquestTest() override;
  void SetUp() override;  // opens the conquest's page

  // Polls the sockets without running frames, as a battle would go on meanwhile. Returns false after 5 s.
  static bool arrives(const std::function<bool()>& condition);
  // Like `comes`, but slowly enough for requests that the client gives up after some seconds.
  bool comesInTime(const std::function<bool()>& condition) const;

  void beaSays(const std::string& message, WebSocketAgent::Body body = {});
  void letBeaFight(int stage, const Log& battle, const std::string& damage = "");
  void letBeaConquer(std::initializer_list<int> stages);
  void letBeaConquer();  // only the stages that open the way to the king, and the king's

  void enterBy(const char* button);
  void joinBea();
  void waitForRoom();
  void getReady();
  void passAtServer(engine::TimeSpan span) { seconds += engine::toSeconds(span); }
  void play();
  void leave();
  // Rowan wins a battle on another socket, without this client. Then that connection is lost.
  void winAndVanish();

  void beginBattle();
  // Expects that the boss has `share` percent of its hit points on the loading panel and when it appears in the battle.
  // Then takes a quarter of its full hit points.
  void strikeInBattle(int unit, int share);
  static int shareInBattle(int unit);  // what the boss has left of its hit points, in percent

  static void openOptions() { engine::findPath("/UI/PopCanvas/Setting")->setActive(true); }
  static View nowView() { return UIViewManager::Instance()->NowView(); }

  ConquestPartyManager& party = *ConquestPartyManager::Instance();
  ConquestGameManager& conquest = *ConquestGameManager::Instance();
  UserData& user = *UserData::Instance();
  std::unique_ptr<BareSocket> bea;
};
