// A bar that the player holds down to confirm: it fills within a second, and drains twice as fast when released.
#pragma once

#include "core/base/game_object.h"
#include "engine/scene/binding.h"

class HoldGauge : public engine::Component {
  COMPONENT(HoldGauge, engine::Component)

  // An unusable bar loses its colour, and drains.
  void setUsable(bool usable);
  bool usable() const { return isUsable; }

  engine::Bindings action;  // runs once per press
  engine::Ref<engine::Image> Gauge;
  FIELDS(action, Gauge)

  void onPointerDown(const engine::PointerEvent&) override { isHeld = isUsable; }
  void onPointerUp(const engine::PointerEvent&) override { isHeld = false; }
  void onFrame() override;
  void onDisabled() override { empty(); }

 private:
  void empty();

  bool isUsable = false, isHeld = false;
};
