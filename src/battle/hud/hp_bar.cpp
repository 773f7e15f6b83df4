#include "battle/hud/hp_bar.h"

#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(HPBar)

void HPBar::SetHPBar(Side index) { lifeImage->setColor(lifeColors.at(index)); }

void HPBar::SwitchLifeText(bool isOn) { lifeText->object().setActive(isOn); }

void HPBar::UpdateHP(float curhp, float basehp) {
  lifeImage->setFill(basehp > 0 ? curhp / basehp : 0);
  if (lifeText->object().active()) lifeText->setText(std::to_string(int(std::max(curhp, 0.f))));
}
