// Synchronises the damage to a conquest's boss that several friends attack, each in a battle of his own. Damage from
// the other battles is applied to the boss here, and it falls in all battles at once.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/base/game_object.h"

class PartsAnimationHandler;
class StageUnitStatus;

class SharedBoss : public engine::Component {
  COMPONENT(SharedBoss, engine::Component)

  void onFrame() override;
  void reportDamage();  // tells the server what the player has done, if that has changed

  bool hasCome = false;  // whether the boss has appeared in the player's battle

 private:
  // The boss itself or one of its parts.
  struct Body {
    engine::Ref<StageUnitStatus> status;
    engine::Ref<PartsAnimationHandler> part{};  // nullptr for the boss itself
    int hitPoints = 0, before = 0;              // now, and before the last change
    int damage = 0;                             // dealt by the player

    bool isTornOff() const;  // whether the part has fallen in this battle, which has hurt the boss
  };

  void meet();
  void countChange(Body& body);
  void countHit(Body& body, int damage);
  std::vector<int> damage() const;
  void share();
  void update(Body& body, int left);
  void nameFriends(bool isFelt);
  void fall();

  std::vector<Body> bodies;  // the boss itself, then its parts; empty until the boss is placed
  std::string reported;      // the last report
  bool hasFallen = false;
  double next = 0;  // real time of the next update: slow motion must not delay the other players' battles
  std::map<std::string, int> friendsDamage;  // by nickname: damage that needn't be shown any more
};
