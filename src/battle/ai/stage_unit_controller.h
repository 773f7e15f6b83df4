// The units of a battle. So far only the player's.
#pragma once

#include <vector>

#include "engine/scene/component.h"

class StageUnitController : public engine::Component {
  COMPONENT(StageUnitController, engine::Component)
  using Units = std::vector<engine::Ref<engine::SceneObject>>;

  Units blueTeam;
  Units blueDie;  // those of them that fell, in this order

  engine::Ref<engine::SceneObject> getBlueLastDie() const { return blueDie.empty() ? nullptr : blueDie.back(); }
  // Adds those that are active.
  void GetBlueTeam(bool isIncludeSummon, Units& team) const;
};
