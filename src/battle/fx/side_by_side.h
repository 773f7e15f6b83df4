// In close combat units often stand one exactly behind the other, as the camera sees it. Then their figures step a
// little to the left and right. The units themselves stay where they are: no battle goes another way.
#pragma once

#include <vector>

#include "battle/units/units.h"
#include "core/base/game_object.h"

class ShadowScript;

class SideBySide : public engine::Component {
  COMPONENT(SideBySide, engine::Component)

  void onFrame() override;

 private:
  // As the camera sees it.
  struct Figure {
    ShadowScript* shown;
    float distance;  // along the line of sight
    float across;    // from the middle of the picture, for each unit of distance
    float width;
    float rise;   // what one who stands a unit behind shows over its head, as a share of what must be seen
    float aside;  // as it is shown, to the right
  };
  // Two that hide each other, or would after steps of others.
  struct Pair {
    std::size_t left, right;  // numbers of figures
    float missing;            // how much farther apart they should be
  };
  void findFigures(const engine::Camera& camera);
  void findPairs();

  std::vector<Figure> figures;
  std::vector<Pair> pairs;
};
