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
  struct Figure {
    ShadowScript* shown;
    float distance;  // along the line of sight
    float across;    // from the middle of the picture, for each unit of distance
    engine::Vec2 size;
    float aside;  // as it is shown, to the right
    float wish = 0;
  };
  void findFigures(const engine::Camera& camera);
  static void part(Figure& one, Figure& other, float tilt);

  Units units;
  std::vector<Figure> figures;
};
