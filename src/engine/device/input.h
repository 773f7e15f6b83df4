// Pointer and keyboard, as their state in the current frame. The screen feeds it, and so do tests and the tour.
#pragma once

#include "engine/base/math.h"

#include <string>
#include <utility>
#include <vector>

namespace engine {

// Letters and digits are their own character: Key('n'), Key('7').
enum class Key : int {
  Backspace = 8,
  Tab = 9,
  Enter = 13,
  Escape = 27,  // also the back key of phones
  Space = 32,
  Delete = 127,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  PageUp,
  PageDown,
  Shift,
  Control,
  RightButton,  // of the mouse; the left one is the pointer's
  MiddleButton,
};

class Input {
 public:
  // The mouse, or the first finger down. In pixels from the picture's lower left corner, y up.
  Vec2 pointer() const { return now_.pointer; }
  bool pointerHeld() const { return now_.held; }
  bool pointerWentDown() const { return now_.wentDown; }
  bool pointerWentUp() const { return now_.wentUp; }
  float wheel() const { return now_.wheel; }  // in notches, positive away from the player

  // Whether the player neither presses, releases nor types anything.
  bool isIdle() const {
    return !now_.held && !now_.wentUp && now_.heldKeys.empty() && now_.releasedKeys.empty() && now_.typed.empty();
  }
  bool held(Key key) const;
  bool pressed(Key key) const;  // this frame; a key that is held long is pressed again and again
  bool released(Key key) const;
  const std::string& typed() const { return now_.typed; }
  // The text that an input method is composing, such as a syllable: shown, but not yet typed.
  const std::string& composing() const { return now_.composing; }
  // Ends the composition and returns its text, which the caller may insert as it is. If the input method sends the same
  // text later, it is ignored.
  std::string takeComposing() { return taken_ = std::exchange(now_.composing, {}); }
  bool closeRequested() const { return now_.closes; }

  void feedPointerMove(Vec2 pixel) { feed({.kind = Event::Move, .at = pixel}); }
  void feedPointerDown(Vec2 pixel) { feed({.kind = Event::Down, .at = pixel}); }
  void feedPointerUp(Vec2 pixel) { feed({.kind = Event::Up, .at = pixel}); }
  void feedWheel(float notches) { feed({.kind = Event::Wheel, .at = {0, notches}}); }
  void feedKeyDown(Key key);
  void feedKeyRepeat(Key key);  // while the key is held
  void feedKeyUp(Key key) { feed({.kind = Event::KeyUp, .key = key}); }
  void feedText(std::string text);
  void feedComposing(std::string text);
  void feedClose() { now_.closes = true; }  // not queued: its order among the other events doesn't matter

  // Takes over what was fed since the last frame. A press and its release never fall into one frame, so that no short
  // tap is missed: the release, and all that follows it, waits for the next.
  void nextFrame();

 private:
  struct Event {
    enum Kind { Move, Down, Up, Wheel, KeyDown, KeyUp, Text, Composing } kind;
    Vec2 at{0};
    Key key{};
    std::string text{};
  };
  struct Frame {
    Vec2 pointer{0};
    bool held = false, wentDown = false, wentUp = false, closes = false;
    float wheel = 0;
    std::vector<Key> heldKeys, pressedKeys, releasedKeys;
    std::string typed, composing;
  };

  void feed(Event event) { waiting_.push_back(std::move(event)); }
  bool mustWait(const Event& event) const;
  void apply(Event& event);

  Frame now_;
  std::vector<Event> waiting_;
  std::string taken_;  // text from `takeComposing` that the input method may still send
};

Input& input();

}  // namespace engine
