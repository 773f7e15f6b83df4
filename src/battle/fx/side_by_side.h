// Shifts the figures of units that hide each other from the camera, as often in close combat, a little to the left and
// right. Only their display changes: the units' positions, and so the battle, stay the same.
#pragma once

#include <vector>

#include "battle/units/units.h"
#include "core/base/game_object.h"

class ShadowScript;

class SideBySide : public engine::Component {
  COMPONENT(SideBySide, engine::Component)

  void onFrame() override;

 private:
  // A unit's figure as the camera sees it.
  struct Figure {
    ShadowScript* shown;
    float distance;  // along the line of sight
    float across;    // from the middle of the picture, for each unit of distance
    float width;
    float rise;   // visible part of a figure one unit of distance behind this one, as a share of the needed height
    float aside;  // current shift to the right
  };
  // Two figures that hide each other, or would after others are shifted.
  struct Pair {
    std::size_t left, right;  // indexes of `figures`
    float missing;            // how much farther apart they should be
  };
  void findFigures(const engine::Camera& camera);
  void findPairs();

  std::vector<Figure> figures;
  std::vector<Pair> pairs;
};
