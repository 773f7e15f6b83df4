// A panel that opens and closes with the clips "On" and "Off" of its Animator. It accepts no presses while it closes.
//
//   { "name": "Details", "CanvasGroup": {}, "Animator": {}, "AnimatedPanel": {} }
#pragma once

#include <functional>

#include "core/base/game_object.h"

class AnimatedPanel : public engine::Component {
  COMPONENT(AnimatedPanel, engine::Component)

  // Opens the panel; also cancels a closing animation.
  void open();
  // Closes the panel with its animation; at once if it isn't visible. Completes even if the screen is left meanwhile.
  void close();
  void closeAtOnce();
  bool isOpen() const { return object().active() && !isPending(&AnimatedPanel::closeAtOnce); }

 private:
  virtual void closed() {}
};
