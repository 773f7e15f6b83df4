// The boss of a conquest's stage, whom friends fight side by side. Each plays the battle alone; what the others strike
// in theirs is taken from the boss here, too, and it falls for all at once.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "modes/war_island/conquest/conquest_game_data.h"

class StageUnitStatus;

class SharedBoss : public engine::Component {
  COMPONENT(SharedBoss, engine::Component)
  using Blows = ConquestGameData::Blows;

  void onFrame() override;
  void tell();  // the party of the player's blows

  bool hasCome = false;  // the boss, to the player

 private:
  void meet();
  void share();
  Units parts() const;
  void wearParts();
  std::vector<int> torn() const;
  int tornTwice(const std::vector<int>& known, const std::vector<int>& heard) const;
  void countHit(int damage);
  void countHealing();
  void suffer(int left);
  void weakenParts(const std::vector<int>& known, const std::vector<int>& heard);
  void nameFriends();
  void fall();

  engine::Ref<StageUnitStatus> boss;
  int hitPoints = 0;                     // that it had last
  int wounds = 0;                        // struck by the player
  std::vector<int> worn, wornByFriends;  // likewise, of its parts
  Blows told{-1};                        // what the party knows
  bool hasFallen = false;
  double next = 0;                           // of the real time, for slow motion would hold up all others
  std::map<std::string, int> friendsWounds;  // that have been shown
};
