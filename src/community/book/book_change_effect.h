// The puff of paper in which a hero changes clothes.
#pragma once

#include "core/base/game_object.h"

class BookChangeEffect : public engine::Component {
  COMPONENT(BookChangeEffect, engine::Component)

  // From its start, also while it runs.
  void play();

  float effectTotalTime = 1;  // seconds
  FIELDS(effectTotalTime)

 private:
  void deactiveEffect();
};
