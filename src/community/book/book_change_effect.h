// The paper effect that plays when a hero changes its skin.
#pragma once

#include "core/base/game_object.h"

class BookChangeEffect : public engine::Component {
  COMPONENT(BookChangeEffect, engine::Component)

  // Starts the effect, or restarts it while it plays.
  void play();

  float effectTotalTime = 1;  // seconds
  FIELDS(effectTotalTime)

 private:
  void deactiveEffect();
};
