// Enter presses the one bright button ("next") of what lies in front, a popup or else the screen, as the mouse would.
// So does Space in a popup, but not on a screen or in a popup with a field, where it may be meant for the field that
// was left. One that is written in has the keys for itself. A double press stays with its button: what has come in its
// place, such as the question that it has led to, needs one of its own.
#pragma once

#include "core/base/game_object.h"

// Beside a button that isn't bright: these keys press it as long as no bright one is there, as on a screen that is
// touched anywhere.
class EnterKey : public engine::Component {
  COMPONENT(EnterKey, engine::Component)
};

// Makes an object a popup to these keys alone: the back key doesn't close it.
class KeepsKeys : public engine::Component {
  COMPONENT(KeepsKeys, engine::Component)
};

class EnterPresses {
 public:
  void hearKeys();  // in each frame

 private:
  bool isHeld = true;       // one that is still down belongs to what was there before
  bool wasWriting = false;  // in the frame before
  double pressedTime = -1;  // when either key last went down, but for the second of a double press
  engine::Ref<engine::Button> pressed;
};
