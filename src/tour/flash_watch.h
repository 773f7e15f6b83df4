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
#include <vector>

#include "engine/ui/graphic.h"

class FlashWatch {
 public:
  // To be called in each frame, after drawing. Logs each flash as a warning.
  void look();

 private:
  struct Shown {
    const engine::Graphic* graphic;  // may be gone in the next frame
    std::size_t content;
    engine::Rect area;
    float opacity;
    bool isPanel;
    bool isInWindow;  // false if it is scrolled out of its list

    bool fillsPicture() const;
  };
  using Picture = std::vector<Shown>;  // in drawing order

  // An element and how it was seen last. Times are numbers of frames.
  struct Sight {
    engine::Ref<engine::Graphic> graphic;
    std::string path;
    Shown latest{};
    std::uint64_t since = 0, last = 0;
    float first = 0;  // opacity in its first frame
    bool isShade = false, isFading = false;
  };

  static Picture picture();
  static bool isCovered(const Shown& one, const Picture& picture);
  void see(Sight& sight, const Shown& now);
  void miss(const Sight& sight);
  void report(const Sight& sight, const Picture& picture, const char* what);

  std::uint64_t frame_ = 0;
  std::uint64_t lastTouch_ = 0;  // the last frame in which the player pressed, dragged or typed
  std::ptrdiff_t hiddenLayers_ = 0;
  bool isCut_ = false;  // whether something new fills the picture, or a cut-scene hides or shows a layer
  Picture now_, before_;
  std::unordered_map<const engine::Graphic*, Sight> sights_;
  std::map<std::string, const char*> flashes_;  // those of this frame, by path
};
