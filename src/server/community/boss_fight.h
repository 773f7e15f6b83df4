// The damage that several players deal to one boss at the same time, each in a battle of his own. Players report how
// much they have dealt in their battle so far. What is left of the boss, and each player's share, are computed from
// these sums alone. So reports can come in any order, late, twice or never.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

class BossFight {
 public:
  // Hit points of the boss itself, then of its parts, as in ConquestGameData::Stage::named_hp.
  using HitPoints = std::vector<int>;

  // What a player has dealt in his battle so far. What the boss itself loses when a part falls isn't included.
  struct Blows {
    HitPoints struck = {};
    std::set<int> torn = {};  // indices of the parts that this player has torn off

    std::int64_t inAll() const;
  };
  struct Battle {
    HitPoints found = {};  // what was left when the battle began
    Blows blows = {};
    bool hasHelp = false;  // others have struck the boss in battles that overlap with this one
  };

  explicit BossFight(HitPoints whole) : whole_(std::move(whole)) {}

  void begin(const std::string& fighter);
  void end(const std::string& fighter);  // ends the player's battle; its damage still counts
  void strike(const std::string& fighter, Blows blows);
  // Adds all that is left of the boss itself, but not of its parts, to the player's damage.
  void strikeDown(const std::string& fighter);
  void fall() { hasFallen_ = true; }

  const Battle* battleOf(const std::string& fighter) const;  // nullptr if the player isn't fighting
  bool strikes(const std::string& fighter) const;
  bool hasFallenTo(const std::string& fighter) const { return hasFallen_ && strikes(fighter); }
  bool isBeatenBy(const std::string& last) const;        // nothing is left of the boss, and the player has struck it
  bool isBeatenTogether(const std::string& last) const;  // the same, and hasHelp is set

  const HitPoints& whole() const { return whole_; }
  HitPoints left() const;
  HitPoints leftTo(const std::string& fighter) const;  // in this player's battle, after the damage of all others
  // Returns what the boss itself has lost in this player's battle, also by the parts that fell through his reports.
  int takenBy(const std::string& fighter) const;

  // Each player's share of the damage; 1 is the whole boss. The sum can exceed 1, because players fight at the same
  // time.
  std::map<std::string, double> deeds() const;
  double doneInBattle(const std::string& fighter) const;

 private:
  bool isDown(int place) const { return place == 0 ? hasFallen_ : fallenParts_.contains(place); }
  std::int64_t struckFrom(int place) const;
  HitPoints rest() const;
  double done(const HitPoints& struck) const;

  HitPoints whole_;
  bool hasFallen_ = false;
  std::map<int, std::string> fallenParts_ = {};   // by index: the player whose report has made the part fall
  std::map<std::string, HitPoints> struck_ = {};  // by player, in all battles
  std::map<std::string, Battle> battles_ = {};    // by player, the running ones
};
