// The open book on which the cut-scene plays. For each attacker it turns to the page of that hero's shelf, and a lamp
// throws the hero's shadow large on the scenery.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/base/math.h"

class ChainStage : public engine::Component {
  COMPONENT(ChainStage, engine::Component)

  std::vector<GameObject> pages;      // by race; they pop up whenever they are shown
  std::vector<engine::Color> colors;  // of the rays behind them
  GameObject Rays;
  GameObject leaf;    // turns over
  GameObject shadow;  // a figure without a picture, of which the hero gets a copy
  FIELDS(pages, colors, Rays, leaf, shadow)

  void turnTo(const GameObject& hero);  // none: the page of all shelves

  void onEnabled() override { turnTo(nullptr); }
  void onDisabled() override { destroy(heroShadow); }

 private:
  GameObject heroShadow;
};
