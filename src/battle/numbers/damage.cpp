#include "battle/numbers/damage.h"

#include <algorithm>
#include <array>
#include <limits>

#include "core/tables/text_numbers.h"
#include "data/tables/skill_damage.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/math.h"
#include "engine/base/random.h"

using engine::truncated;

namespace damage {

namespace {

// Each point of defence keeps off so many percent of a hit, the less the more there is.
struct DefenceBand {
  float start, end, percentAPoint;
};
constexpr std::array<DefenceBand, 5> defenceBands{{{0, 80, 0.25f},
                                                   {80, 200, 0.0833f},
                                                   {200, 500, 0.025f},
                                                   {500, 1000, 0.01f},
                                                   {1000, std::numeric_limits<float>::infinity(), 0.0067f}}};
constexpr float mostReduction = 85;

constexpr std::array spreads{0.94f, 0.97f, 1.f, 1.03f, 1.06f};
constexpr std::array sequenceShares{0.5f, 1.f, 1.5f};  // of three attacks that follow each other
constexpr int smallHit = 50;                           // below this, a hit is a matter of luck
constexpr int weaknessFactor = 2;
const TextNumber ofAWeakness("weaknessFactor", weaknessFactor);

// The fixed, the two additional and the chain skill add a damage of their own.
bool isActiveSkill(int index) { return (index >= 3 && index <= 5) || index == 7; }

float hateFactor(const Fighter& attacker, Unit::SEX sex) {
  switch (sex) {
    case Unit::SEX::MAN: return factorOf(attacker.hateManRate);
    case Unit::SEX::WOMAN: return factorOf(attacker.hateWomanRate);
    default: return 1;
  }
}

}  // namespace

int Dice::whole(int least, int end) { return engine::randomInt(least, end); }
float Dice::between(float least, float most) { return engine::randomFloat(least, most); }

Strike strikeOf(const StageUnitScript& row, int skillIndex) {
  const bool inSequence = row.IsSequenceAttack() && std::size_t(skillIndex) < sequenceShares.size();
  const HeroSkill& skill = row.GetSkill(skillIndex);
  return {.attackDamage = row.GetSkill(0).Damage,
          .share = inSequence ? sequenceShares[std::size_t(skillIndex)] : 1,
          .skillDamage = skill.Damage,
          .isSkill = isActiveSkill(skillIndex),
          .isFixed = skill.Sort == HeroSkill::SORT::ACTIVE_FIXED_DAMAGE};
}

Blow strike(const Fighter& attacker, const Fighter& defender, const Strike& with, Dice& dice) {
  float damage = hateFactor(attacker, defender.sex) * float(withSkill(attacker, defender, with, dice));
  if (!with.isFixed) damage *= factorOf(defender.takenRate);
  const bool isCritical = float(dice.whole(0, 100)) < attacker.criticalChance;
  if (isCritical) damage *= factorOf(attacker.criticalRate);
  if (defender.isUnusualCondition) damage *= factorOf(float(truncated(attacker.unusualConditionRate)));
  if (attacker.findsWeakness) damage *= weaknessFactor;
  damage += added(attacker.mostAdded, dice);
  if (damage < smallHit) damage = float(dice.whole(1, smallHit + 1));
  return {std::max(1, truncated(damage * attacker.modeFactor * attacker.focusFactor)), isCritical};
}

int withSkill(const Fighter& attacker, const Fighter& defender, const Strike& with, Dice& dice) {
  const float base = float(ofAttack(attacker, defender, with, dice));
  if (!with.isSkill) return truncated(base * factorOf(attacker.normalRate));
  const float damage = base + skillDamage(with.skillDamage, attacker.rank);
  return truncated(with.isFixed ? damage : damage * factorOf(attacker.skillRate));
}

int ofAttack(const Fighter& attacker, const Fighter& defender, const Strike& with, Dice& dice) {
  const float weight = (80 - attacker.attackSpeed) * 0.0083f + 1;  // the slow hit harder
  const float own = float(attacker.attack) * weight;
  const float ofRow = with.share * float(with.attackDamage) * (float(attacker.rank) * 0.04f + 1);
  const float spread = spreads[std::size_t(dice.whole(0, int(spreads.size())))];
  return truncated((own + ofRow) * factorOf(-reduction(defender.defence)) * spread);
}

float reduction(int defence) {
  float percent = 0;
  for (const DefenceBand& band : defenceBands)
    percent += (std::clamp(float(defence), band.start, band.end) - band.start) * band.percentAPoint;
  return std::min(percent, mostReduction);
}

float added(float most, Dice& dice) { return most > 1 ? dice.between(1, most) : most; }

}  // namespace damage
