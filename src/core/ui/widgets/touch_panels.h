#pragma once

#include <functional>

#include "core/base/game_object.h"

// Calls its owner's functions on press and release.
class TouchPanel : public engine::Component {
  COMPONENT(TouchPanel, engine::Component)

  std::function<void()> TouchDown = [] {}, TouchUp = [] {};
  engine::SequenceHandle coTouch;  // set by the owner; presses are ignored while it runs, and a release stops it

  void onPointerDown(const engine::PointerEvent&) override;
  void onPointerUp(const engine::PointerEvent&) override;
};

// An overlay that a touch anywhere closes, together with the object in `obj`.
class Touch2End : public engine::Component {
  COMPONENT(Touch2End, engine::Component)

  GameObject obj;
  FIELDS(obj)

  void onPointerClick(const engine::PointerEvent&) override;
};

// The dark background of a VariableScreen, which is its parent: a press closes that screen.
class BackPanel : public engine::Component {
  COMPONENT(BackPanel, engine::Component)

  void onPointerDown(const engine::PointerEvent&) override;
};
