// Shield that temporarily blocks all presses, in the lobby and in battles. It ends early if the object that requested
// it is hidden or destroyed.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class IgnoreClicks : public engine::Component {
  COMPONENT(IgnoreClicks, engine::Component)

  // Blocks presses for `seconds` of game time. With a `stage`, everything outside of that object is darkened.
  static void ON(const engine::Component& owner, float seconds, const GameObject& stage = {});
  static void OFF(const engine::Component& owner);  // ends the owner's request early
  static bool isOn();                               // whether presses are blocked; the back key is, too
  static bool isDark();                             // whether the screen is darkened around a stage

  engine::Ref<engine::Spotlight> Dark;
  FIELDS(Dark)

  void onFrame() override;

 private:
  struct Wish {
    GameObject owner;
    double begin, end;  // game time
    GameObject stage;
  };
  void showStage();

  std::vector<Wish> wishes;
};
