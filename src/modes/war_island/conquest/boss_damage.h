// Counts the damage that the player deals to a conquest's boss and its parts, and reports it during the battle. So it
// isn't lost if the battle breaks off.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class PartsAnimationHandler;
class StageUnitStatus;

class BossDamage : public engine::Component {
  COMPONENT(BossDamage, engine::Component)

  void onCreated() override;
  void onFrame() override;
  void report();  // does nothing if the damage is the same as in the last report

 private:
  // The boss itself or one of its parts.
  struct Body {
    engine::Ref<StageUnitStatus> status;
    engine::Ref<PartsAnimationHandler> part{};  // nullptr for the boss itself
    int hitPoints = 0, before = 0;              // now, and before the last change
    int damage = 0;                             // dealt by the player

    bool isTornOff() const;  // whether the part has fallen in this battle, which has hurt the boss
  };

  void findBodies();
  void countChange(Body& body);
  void countHit(Body& body, int damage);
  std::vector<int> total() const;

  std::vector<Body> bodies;  // the boss itself, then its parts; empty until the boss is placed
  std::string reported;      // the last report
  bool hasFallen = false;
};
