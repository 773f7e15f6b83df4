// A projectile that flies straight ahead and reports all objects that its trigger touches, each once.
#pragma once

#include "battle/fx/tween/fx_throw.h"
#include "battle/units/units.h"
#include "core/base/game_object.h"

class FxThrowNTarget : public FxThrow {
  COMPONENT(FxThrowNTarget, FxThrow)

  float distance = 0;          // from the actor to the end of the flight
  bool isPenetration = false;  // flies on after a hit
  float maintainTime = 0;      // seconds that it lingers at the end
  FIELDS(distance, isPenetration, maintainTime)

  void SetData(const GameObject& thrower, engine::Vec3 from, const SkillBuffs& carried);
  void SetDirection(engine::Vec3 direction) { dir = direction; }
  // Called after a hit that counted: removes the projectile, unless it penetrates.
  void checkDestroy();

  void onContact(const engine::Contact& contact) override;

 protected:
  engine::Sequence OnExecute() override;

 private:
  engine::Vec3 dir{0};
  Units tartgetCheck;  // touched in this flight
  bool hasHit = false;
  float lingerTime = 0;
};
