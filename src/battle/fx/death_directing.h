// Banner that shows which hero has defeated which. Several banners are shown one after the other.
#pragma once

#include <deque>

#include "core/base/game_object.h"

class HeroData;

class DeathDirecting : public engine::Component {
  COMPONENT(DeathDirecting, engine::Component)
  using Hero = engine::SharedRef<HeroData>;

  void init(bool deathHeroIsBlue, const Hero& deathHero, const Hero& attacker);  // does nothing unless both are set

  engine::Ref<engine::Image> leftHeroImage, rightHeroImage;  // of the blue and the red side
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
