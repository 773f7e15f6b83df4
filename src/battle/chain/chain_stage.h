// The open book on which the cut-scene plays. For each attacker it turns to the page of that hero's race, and shows a
// large shadow of the hero on the scenery.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/base/math.h"

class ChainStage : public engine::Component {
  COMPONENT(ChainStage, engine::Component)

  std::vector<GameObject> pages;      // by race; they pop up whenever they are shown
  std::vector<engine::Color> colors;  // colours of the rays behind the pages, by race
  GameObject Rays;
  GameObject leaf;    // the leaf that turns over
  GameObject shadow;  // template of the hero's shadow: a figure without a picture
  FIELDS(pages, colors, Rays, leaf, shadow)

  void turnTo(const GameObject& hero);  // nullptr: turns to the page for all races

  void onEnabled() override { turnTo(nullptr); }
  void onDisabled() override { destroy(heroShadow); }

 private:
  GameObject heroShadow;
};
