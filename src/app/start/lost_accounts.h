// The server that the client brings along, where it can't start because a file of its accounts can't be read. Then the
// start scene asks the player whether to go on without that; or, while another program has it, to try again.
#pragma once

#include <functional>
#include <optional>
#include <string>

struct LostAccounts {
  std::string file;
  std::function<void()> goOn;  // sets a lost file aside, and starts the server; if it can't again, that stands here
  bool isInUse = false;        // and not lost
};

inline std::optional<LostAccounts>& lostAccounts() {
  static std::optional<LostAccounts> lost;
  return lost;
}
