// How far a friendship with one of the island's people has come, or the box that its next level brings.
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
