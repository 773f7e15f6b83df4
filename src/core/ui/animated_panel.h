// A panel that comes with its Animator's "On" and goes with its "Off". While it goes it takes no press.
//
//   { "name": "Details", "CanvasGroup": {}, "Animator": {}, "AnimatedPanel": {} }
#pragma once

#include <functional>

#include "core/base/game_object.h"

class AnimatedPanel : public engine::Component {
  COMPONENT(AnimatedPanel, engine::Component)

  // Also takes back a closing that is under way.
  void open();
  // One that is out of sight goes at once. The closing ends even when the screen is left meanwhile.
  void close();
  void closeAtOnce();
  bool isOpen() const { return object().active() && !isPending(&AnimatedPanel::closeAtOnce); }

 private:
  virtual void closed() {}
};
