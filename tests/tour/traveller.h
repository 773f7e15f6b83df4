// The hand and the eye of the tour: it presses, waits, and takes pictures, which are numbered in their order.
#pragma once

#include <span>
#include <string>

#include "core/base/game_object.h"
#include "engine/base/files.h"

struct Station {
  std::string press = "";  // what leads there; none when the game goes on by itself
  float seconds = 0;       // real time, until what is to be seen is there
  const char* picture = nullptr;
  const char* text = nullptr;  // is typed instead of a press
  bool (*until)() = nullptr;   // is waited for before the seconds
};

class Traveller {
 public:
  Traveller(engine::App& app, engine::Path pictures) : app_(app), pictures_(std::move(pictures)) {}

  // False, with a log line, where the road is blocked.
  bool travel(std::span<const Station> road);

 private:
  std::string reach(const Station& station);
  void takePicture(const std::string& subject);

  engine::App& app_;
  const engine::Path pictures_;
  int taken_ = 0;
};
