// The reply to every login, which sets the player's data in all managers. Also the developers' login by nickname.
#pragma once

#include <functional>

#include "login/player_state.h"
#include "net/server_request.h"

struct TestLogin : ServerRequest<TestLogin, PlayerState> {
  std::string clan_name, clan_master_nickname;
  bool clan_wait = false;                      // the player has asked to join that clan
  std::string chat_address, conquest_address;  // of the web sockets, without "ws://"; never log them
  std::string session_id;
  bool plays_conquest = false;  // the player is still in a party's room, or in its game
  FIELDS_WITH(ServerRequest, clan_name, clan_master_nickname, chat_address, clan_wait, conquest_address, plays_conquest,
              session_id)

  // Next steps of the login screen; failCallback: a new one-time password is needed.
  static inline std::function<void()> succeedCallback, failCallback;

  static void Request(const std::string& id);
  void Succeed() override;
  void Failed() override;
};
