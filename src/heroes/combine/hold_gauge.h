// A bar that the player holds down to confirm: it is full after a second, and drains twice as fast when let go.
#pragma once

#include "core/base/game_object.h"
#include "engine/scene/binding.h"

class HoldGauge : public engine::Component {
  COMPONENT(HoldGauge, engine::Component)

  // One that can't be used loses its colour, and lets go.
  void setUsable(bool usable);
  bool usable() const { return isUsable; }

  engine::Bindings action;  // once a press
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
