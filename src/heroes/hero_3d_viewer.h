// The stage on which the hero screens show a hero. So far only what it tells others.
#pragma once

#include <memory>

#include "engine/base/event.h"

class HeroData;

class Hero3DViewer {
 public:
  // An upgrade has been shown to its end, and whether it succeeded.
  static inline engine::Event<const std::shared_ptr<HeroData>&, bool> OnEndUpgradeEffectEvent;
};
