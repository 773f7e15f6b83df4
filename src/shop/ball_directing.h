// Animation for the first of the balls that are opened in a row: it drops onto an open book, trembles, and bursts into
// a pop-up page.
#pragma once

#include "core/base/game_object.h"

class BallDirecting : public engine::Component {
  COMPONENT(BallDirecting, engine::Component)

  void ShowNormalBall();
  void ShowSuperBall(bool holdsSomethingRare);
  void Hide();
  void burst();  // called by the ball's clip
  OPERATIONS(burst)

  bool isSpecial = false;
  GameObject BallGroup, Confetti;
  GameObject DirectingNormalBall, NormalBallOpenEffect, NormalBallEffect;
  GameObject DirectingSuperBall, SuperBallOpenEffect, SuperBallEffect, SuperBallSpecialEffect;
  FIELDS(BallGroup, Confetti, DirectingNormalBall, NormalBallOpenEffect, NormalBallEffect, DirectingSuperBall,
         SuperBallOpenEffect, SuperBallEffect, SuperBallSpecialEffect)

 private:
  void show(std::initializer_list<GameObject> parts);
};
