// Shows a number whose digits roll like the wheels of a counter, and stop one after the other, starting with the last
// digit.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class RouletteText : public engine::Component {
  COMPONENT(RouletteText, engine::Component)

  void SetText(int num);  // limited to 0 to 99,999
  OPERATIONS(SetText)

  // The five wheels, starting with that of the last digit. Each has two texts, the lower and the upper digit, 25 units
  // apart.
  std::vector<GameObject> Rect;
  FIELDS(Rect)

 private:
  engine::Sequence roll(int wheel, int digit);
  engine::Sequence brake();

  int stopped = 0;  // number of wheels that have been told to stop
};
