// A control that acts when it is pressed, and repeatedly while it is held. Its release is no click.
//
//   { "name": "RankUp", "use": "SignButton", "HoldToRepeat": { "action": "HeroUpgradePanel.OnClickRankUp" } }
//
// Hiding the object stops the repetition. If the object also has a Button, it acts only while that button is enabled.
#pragma once

#include <functional>

#include "engine/scene/binding.h"

// The timing of the repetition, for buttons that count while they are held:
//   counting = start(PressSettingCountButton::TouchStart([this] { OnClickPlus(); }));   // on press
//   counting.stop();                                                                    // on release
class PressSettingCountButton {
 public:
  static constexpr float touchDelay = 0.5f;        // seconds until the first repetition
  static constexpr float touchActionDelay = 0.1f;  // seconds between repetitions

  static engine::Sequence TouchStart(std::function<void()> action);
};

class HoldToRepeat : public engine::Component {
  COMPONENT(HoldToRepeat, engine::Component)

  void stop() { repeating.stop(); }  // until the next press

  engine::Bindings action;
  FIELDS(action)

  void onPointerDown(const engine::PointerEvent&) override;
  void onPointerUp(const engine::PointerEvent&) override { stop(); }
  void onDisabled() override { stop(); }

 private:
  bool isUsable() const;
  void act();

  engine::SequenceHandle repeating;
};
