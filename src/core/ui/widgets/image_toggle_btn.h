// A switch whose knob slides from one end to the other. It tells of every change that the player makes:
//   { "name": "frame", "use": "ImageToggleBtn", "ImageToggleBtn": { "change": "GraphicPage.setFrame" } }
#pragma once

#include "core/base/game_object.h"
#include "engine/scene/binding.h"

class FxAccMove;

class ImageToggleBtn : public engine::Component {
  COMPONENT(ImageToggleBtn, engine::Component)

  GameObject btn;        // the track
  GameObject toggleBtn;  // the knob
  GameObject on, off;    // each shows in its state
  engine::Ref<FxAccMove> move;
  float _moveTime = 0.15f;  // seconds
  engine::Bindings change;
  FIELDS(btn, toggleBtn, on, off, move, _moveTime, _isOn, change)

  bool IsOn() const { return _isOn; }
  // These slide, and do nothing while the knob is on its way.
  void OnOff(bool isOn);
  void Switch() { OnOff(!_isOn); }
  // At once, and without telling anybody.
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
