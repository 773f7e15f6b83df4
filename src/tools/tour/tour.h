// Plays the client along its roads, without a display, and saves a picture of each screen. Every road has a process of
// its own, a device on which the game was never played and, unless the deployment names one, a server of its own.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/files.h"

struct Tour {
  engine::Path pictures;
  std::string road;          // empty: all of them
  std::string language;      // empty: all of them, each with a folder
  std::optional<int> width;  // of the pictures; without it narrow, or narrow and wide in turn for all languages

  static std::vector<std::string> roads();
  static std::vector<std::string> languages();

  // False when a road was blocked, or anything was complained of on the way: in the log, in what a picture shows, or by
  // asking for a text that there isn't. To be called before the program has an application or a second thread.
  bool play() const;
};
