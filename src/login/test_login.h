// The reply to every login, which fills all models of the player; and the developers' login by nickname.
#pragma once

#include <functional>

#include "login/player_state.h"
#include "net/server_request.h"

struct TestLogin : ServerRequest<TestLogin, PlayerState> {
  std::string clan_name, clan_master_nickname;
  bool clan_wait = false;                      // the player has asked to join that clan
  std::string chat_address, conquest_address;  // of the sockets, without "ws://"; for no log
  std::string session_id;
  bool plays_conquest = false;  // one goes on without the player
  // What one has brought by mail, which has ended meanwhile. A mod comes only out of the king's box.
  int conquest_gold = 0, conquest_mod = 0;
  FIELDS_WITH(ServerRequest, clan_name, clan_master_nickname, chat_address, clan_wait, conquest_address, plays_conquest,
              conquest_gold, conquest_mod, session_id)

  // The login screen's next steps; each is called once. The second: the one-time password is no longer good.
  static inline std::function<void()> succeedCallback, failCallback;

  static void Request(const std::string& id);
  void Succeed() override;
  void Failed() override;
};
