/*
 * Shows the banners of fallen heroes one at a time. `init` appends an entry to a queue and starts
 * `playAll` unless it is already running; `playAll` empties the queue, including entries added
 * meanwhile, and then hides the object.
 */
#include "battle/fx/death_directing.h"

#include "battle/chain/chain_attack_result_ui.h"
#include "battle/flow/current_battle.h"
#include "battle/hud/battle_manager.h"
#include "battle/loading/stage_resource_manager.h"
#include "core/sound/sound_manager.h"
#include "core/ui/face_sprite.h"
#include "data/player/hero_data.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"

using namespace engine;

REGISTER(DeathDirecting)

namespace {

constexpr float usualTop = 88, belowChainCards = 150;  // distance from the screen's upper edge

}  // namespace

void DeathDirecting::init(bool deathHeroIsBlue, const Hero& deathHero, const Hero& attacker) {
  if (!deathHero || !attacker) return;
  object().setActive(true);
  // Sorted by side, not by who fell: the blue hero is always on the left, and `deathHeroIsBlue`
  // picks the animation.
  directingGroups.push_back(
      {deathHeroIsBlue ? deathHero : attacker, deathHeroIsBlue ? attacker : deathHero, deathHeroIsBlue});
  if (!coPlayDirection.running()) coPlayDirection = start(playAll());
}

Sequence DeathDirecting::playAll() {
  animator->unscaled = true;  // real time, because the death is shown in slow motion
  while (!directingGroups.empty()) {
    const DirectingGroup group = std::move(directingGroups.front());
    directingGroups.pop_front();
    leftHeroImage->setSprite(faceSprite(group.blueHero->GetFace()));
    rightHeroImage->setSprite(faceSprite(group.redHero->GetFace()));
    // Checked anew for each banner. The negative y moves it down, to 150 below the upper edge
    // instead of 88 while the chain result is shown.
    const bool isChainTold = battle::hub()->battleManager->chainAttackResultUI->object().active();
    object().rectangle()->setAnchoredPosition({0, -(isChainTold ? belowChainCards : usualTop)});
    animator->play(group.deathHeroIsBlue ? "DeathDirectingBlue" : "DeathDirectingRed");
    SoundManager::instance()->PlayUISound(SoundManager::UISound::hero_kill);
    co_await until([this] { return animator->normalizedTime() >= 1; });
    animator->rebind();
  }
  object().setActive(false);
}
