// The server that the client brings along, where it can't start because a file of its accounts can't be read. Then the
// start scene asks the player whether to go on without that.
#pragma once

#include <functional>
#include <optional>
#include <string>

struct LostAccounts {
  std::string file;
  std::function<void()> beginAnew;  // the file is set aside, and the server starts; if it can't again, that stands here
};

inline std::optional<LostAccounts>& lostAccounts() {
  static std::optional<LostAccounts> lost;
  return lost;
}
