// A bad line to the game server. What is asked of it comes late, in another order, never or with an error, or the
// server refuses it. The login goes well.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/net/passage.h"
#include "server/dice.h"

class BadLine {
 public:
  explicit BadLine(std::uint64_t seed);
  ~BadLine();
  BadLine(const BadLine&) = delete;

  bool isBad = true;  // else all that is sent from now on goes well
  // Whether a line of the log tells of what such a line does: of a lost request, or of a battle that opens when its
  // player is on the way elsewhere.
  static bool explains(std::string_view logLine);

 private:
  engine::http::Passage passage();

  static inline bool exists = false;
  Dice dice_;
  const int listener_;
};

// Each reply of the game server comes after so many seconds, but for the login's.
class SlowLine {
 public:
  explicit SlowLine(double seconds);
  ~SlowLine();
  SlowLine(const SlowLine&) = delete;
};
