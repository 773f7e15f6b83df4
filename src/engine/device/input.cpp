#include "engine/device/input.h"

#include <algorithm>

namespace engine {

namespace {

bool contains(const std::vector<Key>& keys, Key key) { return std::ranges::find(keys, key) != keys.end(); }

// Keys that change the text or move the caret or the focus. What is typed after such a key belongs elsewhere, so a
// frame has only one of them, and no text after it.
bool actsOnText(Key key) { return key <= Key::Escape || (key >= Key::Delete && key <= Key::End); }

}  // namespace

bool Input::held(Key key) const { return contains(now_.heldKeys, key); }
bool Input::pressed(Key key) const { return contains(now_.pressedKeys, key); }
bool Input::released(Key key) const { return contains(now_.releasedKeys, key); }

void Input::feedKeyDown(Key key) {
  taken_.clear();
  feed({.kind = Event::KeyDown, .key = key});
}

// Drops a repeat while another one waits: with slow frames, Backspace would otherwise continue after its release.
void Input::feedKeyRepeat(Key key) {
  const auto isSame = [key](const Event& event) { return event.kind == Event::KeyDown && event.key == key; };
  if (held(key) && std::ranges::none_of(waiting_, isSame)) feedKeyDown(key);
}

void Input::feedComposing(std::string text) {
  if (!text.empty()) taken_.clear();
  feed({.kind = Event::Composing, .text = std::move(text)});
}

// A space, Enter or a click ends a composition, but the input method reports the text only after that event. So the
// text is inserted before it.
void Input::feedText(std::string text) {
  if (!text.empty() && taken_.starts_with(text)) {  // a long text comes in pieces
    taken_.erase(0, text.size());
    return;
  }
  taken_.clear();
  const auto last = std::find_if(waiting_.rbegin(), waiting_.rend(), [](const Event& event) {
    return event.kind == Event::Composing && !event.text.empty();
  });
  const bool isComposed = text == (last == waiting_.rend() ? now_.composing : last->text);
  waiting_.insert(isComposed ? last.base() : waiting_.end(), {.kind = Event::Text, .text = std::move(text)});
}

void Input::nextFrame() {
  now_.wentDown = now_.wentUp = false;
  now_.wheel = 0;
  now_.pressedKeys.clear();
  now_.releasedKeys.clear();
  now_.typed.clear();

  auto event = waiting_.begin();
  for (; event != waiting_.end() && !mustWait(*event); ++event) apply(*event);
  waiting_.erase(waiting_.begin(), event);
}

// A click may move the keyboard focus, and a frame handles the pointer before the keys. So a frame has either clicks or
// keyboard events, and text reaches the field that had the focus when it was typed, however slow the frames are.
bool Input::mustWait(const Event& event) const {
  const bool pointerChanged = now_.wentDown || now_.wentUp;
  const bool keyboardUsed = !now_.typed.empty() || !now_.pressedKeys.empty() || !now_.releasedKeys.empty();
  switch (event.kind) {
    case Event::Move:
    case Event::Wheel: return pointerChanged;
    case Event::Down:
    case Event::Up: return pointerChanged || keyboardUsed;
    case Event::KeyDown:
      return pointerChanged || released(event.key) ||
             (actsOnText(event.key) && std::ranges::any_of(now_.pressedKeys, actsOnText));
    case Event::KeyUp:  // waits for any press: Control may be released before the key that it was held for
      return pointerChanged || !now_.pressedKeys.empty();
    case Event::Text:
    case Event::Composing: return pointerChanged || std::ranges::any_of(now_.pressedKeys, actsOnText);
  }
  return false;
}

void Input::apply(Event& event) {
  switch (event.kind) {
    case Event::Move: now_.pointer = event.at; break;
    case Event::Down:
      now_.pointer = event.at;
      now_.wentDown = !now_.held;
      now_.held = true;
      break;
    case Event::Up:
      now_.pointer = event.at;
      now_.wentUp = now_.held;
      now_.held = false;
      break;
    case Event::Wheel: now_.wheel += event.at.y; break;
    case Event::KeyDown:
      now_.pressedKeys.push_back(event.key);
      if (!held(event.key)) now_.heldKeys.push_back(event.key);
      break;
    case Event::KeyUp:
      if (std::erase(now_.heldKeys, event.key) > 0) now_.releasedKeys.push_back(event.key);
      break;
    case Event::Text:
      now_.typed += event.text;
      now_.composing.clear();
      break;
    case Event::Composing: now_.composing = std::move(event.text); break;
  }
}

Input& input() {
  static Input only;
  return only;
}

}  // namespace engine
