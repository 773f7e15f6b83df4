// The damage that several players deal to one boss, each in a battle of his own. Players report how much they have
// dealt in their battle so far; it counts when the battle ends or breaks off. What is left of the boss, and each
// player's share, are computed from these sums alone. So reports can come in any order, late, twice or never.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

class BossFight {
 public:
  // Hit points of the boss itself, then of its parts, as in ConquestGameData::Stage::named_hp. When a part falls, the
  // boss itself loses the part's full hit points, too; a player's damage doesn't include that.
  using HitPoints = std::vector<int>;

  explicit BossFight(HitPoints whole) : whole_(std::move(whole)) {}

  void begin(const std::string& fighter);
  void end(const std::string& fighter);                          // ends the player's battle
  void setDamage(const std::string& fighter, HitPoints damage);  // replaces the sums of the player's battle
  void count(const std::string& fighter);                        // counts them, in place of those counted before
  // Adds all that is left of the boss itself, but not of its parts, to the player's damage.
  void dealRest(const std::string& fighter);
  void fall() { hasFallen_ = true; }

  bool hasDamaged(const std::string& fighter) const;  // in the running battle
  bool hasFallenTo(const std::string& fighter) const { return hasFallen_ && hasDamaged(fighter); }
  bool isBeatenBy(const std::string& last) const;        // nothing is left of the boss, and the player has damaged it
  bool isBeatenTogether(const std::string& last) const;  // the same, and others have damaged it meanwhile

  const HitPoints& whole() const { return whole_; }
  HitPoints left() const;
  int leftWithout(const std::string& fighter) const;  // to the boss itself, if the player hadn't fought this battle

  // Each player's share of the damage; 1 is the whole boss. The sum can exceed 1, because players fight at the same
  // time.
  std::map<std::string, double> deeds() const;
  double doneInBattle(const std::string& fighter) const;

 private:
  struct Battle {
    HitPoints damage = {}, counted = {};
    bool hasHelp = false;  // others have damaged the boss in battles that overlap with this one
  };

  HitPoints countedFor(const std::string& fighter) const;  // in the running battle; empty if there is none
  std::int64_t damageTo(std::size_t place) const;
  HitPoints rest(const HitPoints& without = {}) const;
  double done(const HitPoints& damage) const;

  HitPoints whole_;
  bool hasFallen_ = false;
  std::map<std::string, HitPoints> damage_ = {};  // by player, counted in all battles
  std::map<std::string, Battle> battles_ = {};    // by player, the running ones
};
