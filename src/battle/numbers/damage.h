// What a blow does, from the numbers of the two alone. HeroBattleData fills them in, with all buffs, the weather and
// the rules of the mode.
#pragma once

#include "data/tables/unit.h"

class StageUnitScript;

namespace damage {

// One of a pair, as it stands against the other. Rates are in percent, on top of the whole.
struct Fighter {
  // Who strikes.
  int attack = 0;
  float attackSpeed = 80;  // that of its row, without buffs
  int rank = 0;
  float normalRate = 0, skillRate = 0;
  float hateManRate = 0, hateWomanRate = 0;
  float criticalChance = 0, criticalRate = 0;  // how often, and how much harder
  float unusualConditionRate = 0;              // its decimals don't count
  bool findsWeakness = false;
  float mostAdded = 0;  // by luck, in points
  float modeFactor = 1;
  float focusFactor = 1;

  // Who is struck.
  int defence = 0;
  Unit::SEX sex = Unit::SEX::NONE;
  float takenRate = 0;
  bool isUnusualCondition = false;
};

// What it strikes with.
struct Strike {
  int attackDamage = 0;  // of the first attack, which is in every blow
  float share = 1;       // of that
  int skillDamage = 0;
  bool isSkill = false;  // else the damage of the skill doesn't count
  bool isFixed = false;  // the rates of skills and of who is struck don't count
};
// The index is that of the skill in the unit's row.
Strike strikeOf(const StageUnitScript& row, int skillIndex);

// The engine's random numbers; a test throws its own.
class Dice {
 public:
  virtual ~Dice() = default;
  virtual int whole(int least, int end);  // without the end
  virtual float between(float least, float most);
};

struct Blow {
  int damage = 0;  // at least 1
  bool isCritical = false;
};
Blow strike(const Fighter& attacker, const Fighter& defender, const Strike& with, Dice& dice);

// Its steps: what gets through the defence, and that with the skill and the rates of either.
int ofAttack(const Fighter& attacker, const Fighter& defender, const Strike& with, Dice& dice);
int withSkill(const Fighter& attacker, const Fighter& defender, const Strike& with, Dice& dice);
// Its parts.
float reduction(int defence);  // by so many percent
float added(float most, Dice& dice);

constexpr float factorOf(float percent) { return 1 + percent * 0.01f; }

}  // namespace damage
