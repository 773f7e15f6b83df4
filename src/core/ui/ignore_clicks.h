// The shield that keeps the player from pressing anything for a moment: in the lobby and in battles. It belongs to
// whoever asked for it, and goes as soon as that is left, destroyed or hidden.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class IgnoreClicks : public engine::Component {
  COMPONENT(IgnoreClicks, engine::Component)

  static void ON(const engine::Component& owner, float seconds);  // of game time
  static void OFF(const engine::Component& owner);                // when it is no longer needed

  void onFrame() override;

 private:
  struct Wish {
    GameObject owner;
    double end;
  };
  std::vector<Wish> wishes;
};
