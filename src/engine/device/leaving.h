// Whoever closes the window, or ends the program from outside, doesn't wait for long: neither for content that is being
// read, nor for a picture that another thread draws. What would be lost by then is on the disk already.
#pragma once

#include <chrono>
#include <mutex>

namespace engine::leaving {

// From now on the program ends at the latest so long after it was told to. For a run in a window.
void watch(std::chrono::milliseconds patience);
// It was told to, and the frame loop has heard it.
void begin();
// For another thread, while a frame takes long: nobody else hears meanwhile that the window was closed.
// False while the frame loop itself speaks with the display.
bool heed();
// Held by whoever speaks with the display, for its library takes one thread at a time.
inline std::mutex display;

}  // namespace engine::leaving
