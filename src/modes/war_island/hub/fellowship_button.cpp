/*
 * Turns a level and its experience into a percentage and a filled picture, or into the reward box
 * when the level is full.
 */
#include "modes/war_island/hub/fellowship_button.h"

#include "core/tables/written.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "modes/war_island/hub/fellowship_script.h"

using namespace engine;

REGISTER(FellowshipButton)

namespace {

// A level is one percent of the whole friendship.
std::string percentOf(int level, int ratio) {
  if (level >= FellowshipScript::LEVEL_MAX) return "100%";
  // Level 12 with a ratio of 5 gives 12.05%.
  return level == 0 && ratio == 0 ? "0%" : withLocalSeparators(format("{0}.{1:00}%", level, ratio));
}

}  // namespace

void FellowshipButton::SetExp(int Lv, int Exp) const {
  const bool isComplete = Lv >= FellowshipScript::LEVEL_MAX;
  const int ratio = isComplete ? 100 : FellowshipScript::GetExpRatio(Lv, Exp);
  // At the highest level there is no further reward, so the box stays hidden.
  const bool hasReward = !isComplete && ratio >= 100;
  LvText->setText(hasReward ? "" : percentOf(Lv, ratio));
  BoxImage->setActive(hasReward);
  FellowshipImage->object().setActive(!hasReward);
  // Level 12 with a ratio of 50 fills 0.125.
  FellowshipImage->setFill(isComplete ? 1 : (float(Lv) + float(ratio) / 100) / FellowshipScript::LEVEL_MAX);
  if (isComplete) button->setInteractable(false);
}
