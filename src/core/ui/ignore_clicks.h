// The shield that keeps the player from pressing anything for a moment: in the lobby and in battles. It belongs to
// whoever asked for it, and goes as soon as that is left, destroyed or hidden.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class IgnoreClicks : public engine::Component {
  COMPONENT(IgnoreClicks, engine::Component)

  // For so many seconds of game time. Where that is long, the rest of the screen steps back behind what goes on.
  static void ON(const engine::Component& owner, float seconds, const GameObject& stage = {});
  static void OFF(const engine::Component& owner);  // when it is no longer needed
  static bool isOn();                               // the back key waits, too

  engine::Ref<engine::Spotlight> Dark;
  FIELDS(Dark)

  void onFrame() override;

 private:
  struct Wish {
    GameObject owner;
    double end;
    GameObject stage;
  };
  void showStage();

  std::vector<Wish> wishes;
};
