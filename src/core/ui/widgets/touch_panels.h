// Surfaces that do one thing when they are touched.
#pragma once

#include <functional>

#include "core/base/game_object.h"

// Tells its owner of press and release.
class TouchPanel : public engine::Component {
  COMPONENT(TouchPanel, engine::Component)

  std::function<void()> TouchDown = [] {}, TouchUp = [] {};
  engine::SequenceHandle coTouch;  // the owner's; no press counts while it runs, and the release ends it

  void onPointerDown(const engine::PointerEvent&) override;
  void onPointerUp(const engine::PointerEvent&) override;
};

// An overlay that a touch anywhere closes, together with what it lies behind.
class Touch2End : public engine::Component {
  COMPONENT(Touch2End, engine::Component)

  GameObject obj;
  FIELDS(obj)

  void onPointerClick(const engine::PointerEvent&) override;
};

// The dark ground of a VariableScreen, which is its parent: a press ends that screen.
class BackPanel : public engine::Component {
  COMPONENT(BackPanel, engine::Component)

  void onPointerDown(const engine::PointerEvent&) override;
};
