// Makes its object a control that acts when it is pressed, and again and again while it is held:
//
//   { "name": "Plus", "Panel": { "style": "small" }, "HoldToRepeat": { "action": "HeroUpgradePanel.OnClickPlus" } }
//
// Hiding it ends the repeating, and the next press works as the first did. Beside a Button it heeds whether that can
// be used.
#pragma once

#include <functional>

#include "engine/scene/binding.h"

// A button that goes on counting while it is held:
//   counting = start(PressSettingCountButton::TouchStart([this] { OnClickPlus(); }));   // when it is pressed
//   counting.stop();                                                                    // when it is let go
class PressSettingCountButton {
 public:
  static constexpr float touchDelay = 0.5f;        // seconds to the second time
  static constexpr float touchActionDelay = 0.1f;  // and from then on

  static engine::Sequence TouchStart(std::function<void()> action);
};

class HoldToRepeat : public engine::Component {
  COMPONENT(HoldToRepeat, engine::Component)

  void stop();  // until the next press; also from within the action

  engine::Bindings action;
  FIELDS(action)

  void onPointerDown(const engine::PointerEvent&) override;
  void onPointerUp(const engine::PointerEvent&) override { stop(); }
  void onDisabled() override { stop(); }

 private:
  void act();

  engine::SequenceHandle repeating;
  bool isHeld = false;
};
