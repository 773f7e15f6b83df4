// A picture is drawn when it first comes into sight, and a view that brings dozens at once would stutter as it opens.
// So those of the given views, and the faces of the player's heroes, are drawn beforehand, one in a frame.
// Nor should the first press have to wait for its sound.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class AssetsAhead : public engine::Component {
  COMPONENT(AssetsAhead, engine::Component)

  std::vector<GameObject> views;
  FIELDS(views)

  void onStarted() override;

 private:
  engine::Sequence fetchInTurn();
};
