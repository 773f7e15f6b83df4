// A number whose digits roll like the wheels of a counter and come to rest one after the other, the ones first.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class RouletteText : public engine::Component {
  COMPONENT(RouletteText, engine::Component)

  void SetText(int num);  // kept within 0 to 99,999
  OPERATIONS(SetText)

  // The five wheels, the ones first. Each has two texts, the lower and the upper digit, 25 units apart.
  std::vector<GameObject> Rect;
  FIELDS(Rect)

 private:
  engine::Sequence roll(int wheel, int digit);
  engine::Sequence brake();

  int stopped = 0;  // how many wheels were told to stop
};
