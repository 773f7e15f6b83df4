// The banner that tells who felled whom, when it was somebody of weight. Several are shown one after the other.
#pragma once

#include <deque>

#include "core/base/game_object.h"

class HeroData;

class DeathDirecting : public engine::Component {
  COMPONENT(DeathDirecting, engine::Component)
  using Hero = engine::SharedRef<HeroData>;

  void init(bool deathHeroIsBlue, const Hero& deathHero, const Hero& attacker);  // nothing unless there are both

  engine::Ref<engine::Image> leftHeroImage, rightHeroImage;  // blue, red
  engine::Ref<engine::Animator> animator;
  FIELDS(leftHeroImage, rightHeroImage, animator)

 private:
  struct DirectingGroup {
    Hero blueHero, redHero;
    bool deathHeroIsBlue;
  };
  engine::Sequence playAll();

  std::deque<DirectingGroup> directingGroups;
  engine::SequenceHandle coPlayDirection;
};
