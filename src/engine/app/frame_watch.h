// A frame that never ends leaves nobody to hear that the window is closed, or to say what is wrong. So a thread of its
// own looks at the frame loop from time to time.
#pragma once

#include <chrono>
#include <functional>
#include <string>

namespace engine::frame_watch {

// What one frame may take. Ours take a tenth of a second, and some seconds where a battle loads on an old machine.
struct Patience {
  std::chrono::milliseconds betweenLooks{500};
  std::chrono::milliseconds work{20'000};  // of the processor, which a machine that is busy otherwise gives late
  int looks = 120;  // at one that only waits. Neither a machine that is suspended nor a debugger makes them more
};

// From now on, for the thread that calls. `end` gets the notice, on the other thread, and never returns.
void begin(std::function<void(const std::string& notice)> end, Patience patience = {});
// What the player is to read then, in his language.
void setNotice(const std::string& notice);

// While one lives, the frame loop is at a frame.
class Frame {
 public:
  Frame();
  ~Frame();
  Frame(const Frame&) = delete;
};

}  // namespace engine::frame_watch
