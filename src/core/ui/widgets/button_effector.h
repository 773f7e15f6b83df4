// Reacts to presses of the object's button or toggle: with a sound (HERO, TOUCH), and by shrinking it for a moment
// (NORMAL, HERO).
#pragma once

#include "core/base/game_object.h"

class ButtonEffector : public engine::Component {
  COMPONENT(ButtonEffector, engine::Component)

  enum CLICK_EFFECT { NONE = 0, NORMAL = 1, HERO = 2, TOUCH = 3 };
  CLICK_EFFECT ClickEffect = NORMAL;
  FIELDS(ClickEffect)

  // Needed after the control's listeners were cleared. Repeated calls add no second listener.
  void AddListener();

  void onEnabled() override { AddListener(); }
  void onDisabled() override;

 private:
  bool dips() const { return ClickEffect == NORMAL || ClickEffect == HERO; }
  void removeListener();
  void toggled(bool on);
  void play();
  engine::Sequence dip();
};
