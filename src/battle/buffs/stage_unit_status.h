// How a unit of a battle is doing. So far only who it is and whether it lives.
#pragma once

#include <memory>

#include "engine/scene/component.h"

class HeroData;

class StageUnitStatus : public engine::Component {
  COMPONENT(StageUnitStatus, engine::Component)

  std::shared_ptr<HeroData> herodata;
  float hp = 1;

  bool isDie() const { return hp < 1; }
  bool isEnd() const { return isDie(); }  // and won't rise again
};
