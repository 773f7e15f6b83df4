// The one account of a boss that friends strike side by side, each in a battle of his own. Every fighter tells sums: so
// much he has struck in his battle until now. What is left of the boss, and how much of it each has done, follows from
// these sums alone; so it makes no difference who is heard first, late, twice, or never again.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

class BossFight {
 public:
  // Of the boss itself, then of its parts, as in ConquestGameData::Stage::named_hp.
  using HitPoints = std::vector<int>;

  // What a fighter has struck in his battle until now. What the boss itself loses by the fall of a part isn't in it.
  struct Blows {
    HitPoints struck = {};
    std::set<int> torn = {};  // places of the parts that have fallen to him

    std::int64_t inAll() const;
  };
  struct Battle {
    HitPoints found = {};  // what was left as he came
    Blows blows = {};
    bool hasHelp = false;  // others have struck the boss meanwhile
  };

  explicit BossFight(HitPoints whole) : whole_(std::move(whole)) {}

  void begin(const std::string& fighter);
  void end(const std::string& fighter);  // his blows stay
  void strike(const std::string& fighter, Blows blows);
  void strikeDown(const std::string& fighter);  // he has struck all that was left
  void fall() { hasFallen_ = true; }

  const Battle* battleOf(const std::string& fighter) const;  // none for who isn't there
  bool strikes(const std::string& fighter) const;
  bool hasFallenTo(const std::string& fighter) const { return hasFallen_ && strikes(fighter); }
  bool isBeatenBy(const std::string& last) const;        // he has told the last blow
  bool isBeatenTogether(const std::string& last) const;  // likewise, and others have struck it, too

  const HitPoints& whole() const { return whole_; }
  HitPoints left() const;
  HitPoints leftTo(const std::string& fighter) const;  // in his battle, by all others
  int takenBy(const std::string& fighter) const;       // from the boss itself, also by felling parts, in his battle

  // As parts of the whole boss. Side by side all can do more than there was to do.
  std::map<std::string, double> deeds() const;
  double doneInBattle(const std::string& fighter) const;

 private:
  bool isDown(int place) const { return place == 0 ? hasFallen_ : fallenParts_.contains(place); }
  std::int64_t struckFrom(int place) const;
  HitPoints rest() const;
  double done(const HitPoints& struck) const;

  HitPoints whole_;
  bool hasFallen_ = false;
  std::map<int, std::string> fallenParts_ = {};   // for good, by who has told the last blow
  std::map<std::string, HitPoints> struck_ = {};  // in all battles
  std::map<std::string, Battle> battles_ = {};    // that are fought now
};
