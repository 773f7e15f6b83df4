// Finds what flashes in the interface, by comparing what is in sight in each frame with the frames before:
//
// - what is shown for a frame or two only, or vanishes for as long,
// - what is there whole before it fades in,
// - darkness behind a window that comes or goes at once.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <unordered_map>

#include "engine/ui/graphic.h"

class FlashWatch {
 public:
  // To be called in each frame, after drawing. Logs each flash as a warning.
  void look();

 private:
  struct Shown;

  // An element as it was seen last. Times are numbers of frames.
  struct Sight {
    engine::Ref<engine::Graphic> graphic;
    std::string path;
    std::size_t content = 0;
    engine::Vec2 place{0};
    std::uint64_t since = 0, last = 0;
    float first = 0, opacity = 0;  // in its first and in its last frame
    bool isHidden = false, isShade = false, isFading = false;
  };

  void see(Sight& sight, const Shown& now);
  void miss(const Sight& sight);
  void report(const Sight& sight, const char* what);

  std::uint64_t frame_ = 0;
  std::uint64_t lastTouch_ = 0;  // the last frame in which the player pressed, dragged or typed
  std::ptrdiff_t hiddenLayers_ = 0;
  bool isCut_ = false;  // whether something new fills the picture, or a cut-scene hides or shows a layer
  std::unordered_map<const engine::Graphic*, Sight> sights_;
  std::map<std::string, const char*> flashes_;  // those of this frame, by path
};
