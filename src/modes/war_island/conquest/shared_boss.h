// Synchronises the damage to a conquest's boss that several friends attack, each in a battle of his own. Damage from
// the other battles is applied to the boss here, and it falls in all battles at once.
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
  void tell();  // reports the damage that the player has done

  bool hasCome = false;  // whether the boss has appeared in the player's battle

 private:
  void meet();
  void share();
  Units parts() const;
  void updatePartDamage();
  std::vector<int> torn() const;
  int doublyCountedDamage(const std::vector<int>& known, const std::vector<int>& heard) const;
  void countHit(int damage);
  void countHealing();
  void applyFriendsDamage(int left);
  void weakenParts(const std::vector<int>& known, const std::vector<int>& heard);
  void nameFriends();
  void fall();

  engine::Ref<StageUnitStatus> boss;
  int hitPoints = 0;                     // the boss's, when last checked
  int wounds = 0;                        // hit points that the player has taken from the boss
  std::vector<int> worn, wornByFriends;  // the same for each part, by the player and by friends
  Blows told{-1};                        // the last report
  bool hasFallen = false;
  double next = 0;  // real time of the next update: slow motion must not delay the other players' battles
  std::map<std::string, int> friendsWounds;  // by nickname: damage that needn't be shown any more
};
