// The boss of a conquest's stage, whom friends fight side by side. Each plays the battle alone; what the others strike
// in theirs is taken from the boss here, too, and it falls for all at once.
#pragma once

#include <map>
#include <string>

#include "core/base/game_object.h"

class StageUnitStatus;

class SharedBoss : public engine::Component {
  COMPONENT(SharedBoss, engine::Component)

  void onCreated() override;

 private:
  void share();
  bool meet();
  void countHit(int damage);
  void countHealing();
  void tell();
  void suffer(int left);
  void nameFriends();
  void fall();

  engine::Ref<StageUnitStatus> boss;
  int hitPoints = 0;          // that it had last
  int wounds = 0, told = -1;  // struck by the player; that the party knows of
  bool hasFallen = false;
  std::map<std::string, int> friendsWounds;  // that have been shown
};
