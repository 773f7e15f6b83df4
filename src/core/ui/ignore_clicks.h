// The shield that keeps the player from pressing anything for a moment: in the lobby and in battles. Only
// against impatience: the end of an earlier call also ends a later one.
#pragma once

#include "engine/scene/component.h"

class IgnoreClicks : public engine::Component {
  COMPONENT(IgnoreClicks, engine::Component)

  static void ON(float seconds);  // of game time

 private:
  void hide();
};
