// An unreliable connection to the game server, for stress tests. Replies come late, in another order, with an error or
// never, or the server refuses the request. Logins succeed.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/net/network_faults.h"
#include "server/dice.h"

class UnreliableNetwork {
 public:
  explicit UnreliableNetwork(std::uint64_t seed);
  ~UnreliableNetwork();
  UnreliableNetwork(const UnreliableNetwork&) = delete;

  static bool exists() { return exists_; }
  bool isBad = true;  // false: requests sent from now on succeed
  // Whether a line of the log is a consequence of the lost requests, or of a battle that starts while the player is
  // leaving for another screen.
  static bool explains(std::string_view logLine);

 private:
  engine::http::NetworkFault drawFault();

  static inline bool exists_ = false;
  Dice dice_;
  const int listener_;
};

// Delays each reply of the game server by so many seconds, except that of the login.
class SlowNetwork {
 public:
  explicit SlowNetwork(double seconds);
  ~SlowNetwork();
  SlowNetwork(const SlowNetwork&) = delete;
};
