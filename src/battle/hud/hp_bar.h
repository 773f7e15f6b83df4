// Hit-point bar: over a unit's head, and with the number in a hero's slot.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/ui/theme.h"

class HPBar : public engine::Component {
  COMPONENT(HPBar, engine::Component)

  enum Side { USUAL = 0, OWN_TEAM = 1, ENEMY = 2 };

  void SetHPBar(Side index);
  void SwitchLifeText(bool isOn);
  void UpdateHP(float curhp, float basehp);

  engine::Ref<engine::Image> lifeImage;
  engine::Ref<engine::Text> lifeText;
  std::vector<engine::ThemeColor> lifeColors;  // by Side
  FIELDS(lifeImage, lifeText, lifeColors)
};
