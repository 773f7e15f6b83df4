/*
 * Plays the opening of a normal or super ball by switching prepared objects on. Each Show method
 * plays its sound and passes its parts to show, which activates the component's own object and
 * BallGroup before them; burst adds the confetti, and Hide switches the parts off again.
 */
#include "shop/ball_directing.h"

#include "core/sound/sound_manager.h"
#include "engine/scene/scene_object.h"

REGISTER(BallDirecting)

void BallDirecting::ShowNormalBall() {
  SoundManager::instance()->PlayUISound(SoundManager::ball_open_normal);
  show({DirectingNormalBall, NormalBallOpenEffect, NormalBallEffect});
}

void BallDirecting::ShowSuperBall(bool holdsSomethingRare) {
  isSpecial = holdsSomethingRare;
  SoundManager::instance()->PlayUISound(SoundManager::ball_open_super);
  show({DirectingSuperBall, SuperBallOpenEffect, isSpecial ? SuperBallSpecialEffect : SuperBallEffect});
}

void BallDirecting::show(std::initializer_list<GameObject> parts) {
  object().setActive(true);
  BallGroup->setActive(true);
  for (const GameObject& part : parts) part->setActive(true);
}

void BallDirecting::burst() {
  Confetti->setActive(true);
  SoundManager::instance()->PlayUISound(SoundManager::box_open);
}

void BallDirecting::Hide() {
  // Covers the parts of both kinds, since show only switches on: a normal ball's parts would
  // otherwise still be visible with the next super ball.
  for (const GameObject& part : {Confetti, DirectingNormalBall, NormalBallOpenEffect, NormalBallEffect,
                                 DirectingSuperBall, SuperBallOpenEffect, SuperBallEffect, SuperBallSpecialEffect})
    part->setActive(false);
  object().setActive(false);
}
