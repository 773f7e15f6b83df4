// Presses buttons by keyboard. Enter presses the bright button (style "next") of the topmost popup, or of the screen if
// no popup is open, unless there are several. Space does the same, but only in popups without a text field: elsewhere
// it may be meant for a text field that has just lost the focus. A text field that has the focus gets both keys.
// The second press of a double press counts only for the same button, so that it doesn't answer a question that the
// first press has opened.
#pragma once

#include "core/base/game_object.h"

// Marks a button of another style that the keys press if there is no bright one, e.g. on a screen that can be touched
// anywhere.
class EnterKey : public engine::Component {
  COMPONENT(EnterKey, engine::Component)
};

// Marks an object as a popup for Enter and Space. Unlike `Popup`, it has no effect on the back key.
class KeepsKeys : public engine::Component {
  COMPONENT(KeepsKeys, engine::Component)
};

class EnterPresses {
 public:
  void handleKeys();  // called in each frame

 private:
  bool isHeld = true;       // either key was down in the last frame; initially true, as a key may be held since before
  bool wasWriting = false;  // in the last frame a text field had the focus
  double pressedTime = -1;  // when either key was last pressed, in real time; ignored double presses don't count
  engine::Ref<engine::Button> pressed;
};
