// Draws a formation as the battle places it: the first child stands where the first slot's hero does, and so on. The
// front is at the right.
#pragma once

#include "core/base/game_object.h"

class FormationPlan : public engine::Component {
  COMPONENT(FormationPlan, engine::Component)

  int formation = 0;
  FIELDS(formation)

  void onCreated() override;
};
