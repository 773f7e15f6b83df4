// The stage on which the hero screens show a hero. So far the figure stands still, above a few words about it.
#pragma once

#include <memory>

#include "core/base/game_object.h"
#include "engine/base/event.h"

class HeroData;

class Hero3DViewer : public engine::Component {
  COMPONENT(Hero3DViewer, engine::Component)

  // An upgrade has been shown to its end, and whether it succeeded.
  static inline engine::Event<const std::shared_ptr<HeroData>&, bool> OnEndUpgradeEffectEvent;

  void SetData(std::shared_ptr<HeroData> hero);  // none: the last one again

  engine::Ref<engine::Image> Figure, Floor;
  engine::Ref<engine::Text> Name, Role, Strength;
  FIELDS(Figure, Floor, Name, Role, Strength)

 private:
  std::shared_ptr<HeroData> LastUpdateHeroData;
};
