// Shows the level of a friendship with one of the island's persons, or a box if the next level's reward is ready.
#pragma once

#include "core/base/game_object.h"

class FellowshipButton : public engine::Component {
  COMPONENT(FellowshipButton, engine::Component)

  void SetExp(int Lv, int Exp) const;

  engine::Ref<engine::Button> button;
  engine::Ref<engine::Text> LvText;
  GameObject BoxImage;
  engine::Ref<engine::Image> FellowshipImage;
  FIELDS(button, LvText, BoxImage, FellowshipImage)
};
