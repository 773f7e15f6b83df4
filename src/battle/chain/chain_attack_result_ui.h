// Tells what each hero of a chain attack has dealt. So far it only keeps what it is told.
#pragma once

#include <array>
#include <memory>

#include "engine/scene/component.h"

class HeroData;

class ChainAttackResultUI : public engine::Component {
  COMPONENT(ChainAttackResultUI, engine::Component)

  struct Face {
    std::shared_ptr<HeroData> hero;
    int damage = 0;
  };
  std::array<Face, 3> faces;
  int count = 0;

  void SetCount(int attackers) { count = attackers; }
  void SetFace(int place, const std::shared_ptr<HeroData>& hero, int damage) {
    faces.at(std::size_t(place)) = {hero, damage};
  }
  void SetFaceDelay(int place, const std::shared_ptr<HeroData>& hero, int damage) { SetFace(place, hero, damage); }
  void SetDefaultSpeedAnimation() {}
};
