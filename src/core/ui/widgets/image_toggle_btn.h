// A switch with a sliding knob. It calls `change` whenever the player switches it:
//   { "name": "frame", "use": "ImageToggleBtn", "ImageToggleBtn": { "change": "GraphicPage.setFrame" } }
#pragma once

#include "core/base/game_object.h"
#include "engine/scene/binding.h"

class FxAccMove;

class ImageToggleBtn : public engine::Component {
  COMPONENT(ImageToggleBtn, engine::Component)

  GameObject btn;        // the track
  GameObject toggleBtn;  // the knob
  GameObject on, off;    // shown while the switch is on or off
  engine::Ref<FxAccMove> move;
  float _moveTime = 0.15f;  // seconds
  engine::Bindings change;
  FIELDS(btn, toggleBtn, on, off, move, _moveTime, _isOn, change)

  bool IsOn() const { return _isOn; }
  // These animate the knob. They do nothing while it is moving.
  void OnOff(bool isOn);
  void Switch() { OnOff(!_isOn); }
  // Switches at once, without calling `change`.
  void noMoveEffectSwitch();
  OPERATIONS(OnOff, Switch, noMoveEffectSwitch)

  void onEnabled() override { settle(); }

 private:
  engine::Vec2 knobPlace() const;
  void showState() const;
  void settle();
  engine::Sequence arrive();

  bool _isOn = false;
  bool _isMoving = false;
};
