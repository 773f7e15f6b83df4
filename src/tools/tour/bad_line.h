// A bad line to the game server. What is asked of it comes late, in another order, never or with an error, or the
// server refuses it. The login goes well.
#pragma once

#include <cstdint>
#include <string>

#include "engine/net/passage.h"
#include "server/dice.h"

class BadLine {
 public:
  explicit BadLine(std::uint64_t seed);
  ~BadLine();
  BadLine(const BadLine&) = delete;

  bool isBad = true;  // else all that is sent from now on goes well
  // What the log says of a request that it has lost.
  static constexpr const char* fault = "the line is bad";

 private:
  engine::http::Passage passage();

  Dice dice_;
  const int listener_;
};
