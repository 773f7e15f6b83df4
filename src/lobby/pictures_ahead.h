// A picture is drawn when it first comes into sight, and a view that brings dozens at once would stutter as it opens.
// So those of the given views, and the faces of the player's heroes, are drawn beforehand, one in a frame.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class PicturesAhead : public engine::Component {
  COMPONENT(PicturesAhead, engine::Component)

  std::vector<GameObject> views;
  FIELDS(views)

  void onStarted() override;

 private:
  engine::Sequence drawInTurn();
};
