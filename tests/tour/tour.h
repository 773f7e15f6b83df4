// Plays the client along its main road, against a server of its own and on a device on which the game was never played,
// and saves a picture of each screen. What the pictures show that a player would stumble on goes to the log.
#pragma once

#include <array>
#include <string>

#include "engine/base/files.h"

struct Tour {
  static constexpr std::array languages{"kor", "eng", "spa", "chi"};
  static constexpr std::array widths{1280, 1560};

  engine::Path packages;  // the content, packed
  engine::Path pictures;
  std::string language = "eng";
  int width = 1280;

  // False, with a log line, where the road was blocked. No other application may run meanwhile.
  bool play() const;
};
