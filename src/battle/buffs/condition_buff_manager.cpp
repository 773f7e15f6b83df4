/*
 * Works out what a unit gains or loses from buffs that depend on circumstances: time, numbers of
 * enemies and mates, lost hit points, hits, deaths and kills. A ConditionFamily names the kind of
 * buff for each slot; an event updates the values of its family, and GetConditionValues adds them
 * up for a slot. Growth with time and losses from hits accumulate, while the rest is worked out
 * anew from a count or share and the buff values at that moment. Head counts change through other
 * units, so RefreshConditionBuff makes those units recount.
 */
#include "battle/buffs/condition_buff_manager.h"

#include <algorithm>
#include <optional>

#include "battle/ai/battle_target_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/buff_kind.h"
#include "data/tables/stage_unit_script.h"

using namespace engine;

REGISTER(ConditionBuffManager)

struct ConditionFamily {
  // The order is that of Slot, because slotOf takes the position as the slot: a match at index 2
  // yields Slot(2).
  std::array<Unit::BUFF_KIND, ConditionBuffManager::slots> kinds;  // by slot
  // If set, the HP kind heals at each count but isn't tallied, so it adds nothing to the HP slot.
  bool hpOnlyHeals = false;

  std::optional<ConditionBuffManager::Slot> slotOf(const IBuff& buff) const {
    const auto kind = std::ranges::find(kinds, buff.Script->Kind);
    if (kind == kinds.end()) return {};
    return ConditionBuffManager::Slot(kind - kinds.begin());
  }
};

namespace {

using enum Unit::BUFF_KIND;

// clang-format off
constexpr ConditionFamily byTime{{BUFF_INCREASE_HP, BUFF_INCREASE_ATK, BUFF_INCREASE_DEF,
                                BUFF_INCREASE_ATK_SPEED, BUFF_INCREASE_MOVE_SPEED}};
constexpr ConditionFamily byEnemies{{BUFF_GET_HP_ENEMY, BUFF_GET_ATK_ENEMY, BUFF_GET_DEF_ENEMY,
                                   BUFF_GET_ATK_SPEED_ENEMY, BUFF_GET_MOVE_SPEED_ENEMY}};
constexpr ConditionFamily meleeMates{{BUFF_GET_HP_TEAM_MELEE, BUFF_GET_ATK_TEAM_MELEE, BUFF_GET_DEF_TEAM_MELEE,
                                       BUFF_GET_ATK_SPEED_TEAM_MELEE, BUFF_GET_MOVE_SPEED_TEAM_MELEE}};
constexpr ConditionFamily otherMates{{BUFF_GET_HP_TEAM_MISSILE, BUFF_GET_ATK_TEAM_MISSILE, BUFF_GET_DEF_TEAM_MISSILE,
                                       BUFF_GET_ATK_SPEED_TEAM_MISSILE, BUFF_GET_MOVE_SPEED_TEAM_MISSILE}};
constexpr ConditionFamily hpLost{{BUFF_GET_HP_DOWN_HP, BUFF_GET_ATK_DOWN_HP, BUFF_GET_DEF_DOWN_HP,
                                   BUFF_GET_ATK_SPEED_DOWN_HP, BUFF_GET_MOVE_SPEED_DOWN_HP}};
constexpr ConditionFamily byHits{{BUFF_HIT_DOWN_HP, BUFF_HIT_DOWN_ATK, BUFF_HIT_DOWN_DEF,
                                BUFF_HIT_DOWN_ATK_SPEED, BUFF_HIT_DOWN_MOVE_SPEED}};
constexpr ConditionFamily deaths{{BUFF_DEATH_GET_HP, BUFF_DEATH_GET_ATK, BUFF_DEATH_GET_DEF,
                                  BUFF_DEATH_GET_ATK_SPEED, BUFF_DEATH_GET_MOVE_SPEED}};
constexpr ConditionFamily kills{{BUFF_KILL_GET_HP, BUFF_KILL_GET_ATK, BUFF_KILL_GET_DEF,
                                 BUFF_KILL_GET_ATK_SPEED, BUFF_KILL_GET_MOVE_SPEED}, true};
constexpr ConditionFamily teamDeaths{{BUFF_TEAM_DEATH_GET_HP, BUFF_TEAM_DEATH_GET_ATK, BUFF_TEAM_DEATH_GET_DEF,
                                       BUFF_TEAM_DEATH_GET_ATK_SPEED, BUFF_TEAM_DEATH_GET_MOVE_SPEED}, true};
// clang-format on

constexpr int maxSteps = 10;  // highest number of time intervals, deaths or kills that count
constexpr int maxHits = 9;    // highest number of hits by one attacker that count

}  // namespace

float ConditionBuffManager::GetConditionValues(int slot) const {
  const auto i = std::size_t(slot);
  // A negative slot becomes a huge unsigned number, so -1 also ends here.
  if (i >= slots) return 0;
  // F is what hits have taken away, hence the minus: gains of 10 and 6 with an F of 4 give 12.
  return conditionAValues[i] + conditionBValues[i] + conditionCValues[i] + conditionDValues[i] + conditionEValues[i] -
         conditionFValues[i] + conditionG.values[i] + conditionH.values[i] + conditionJ.values[i];
}

const StageBuffHandler& ConditionBuffManager::buffs() const {
  if (!buffhandler) buffhandler = object().get<StageBuffHandler>();
  return *buffhandler;
}

ConditionBuffManager::Values ConditionBuffManager::times(float factor, const ConditionFamily& family) const {
  Values values;
  for (std::size_t slot = 0; slot < slots; ++slot) values[slot] = factor * buffs().getBuffValue(family.kinds[slot]);
  return values;
}

void ConditionBuffManager::StartBuffA() {
  // Running sequences are stopped before the values are cleared, or they would go on adding to
  // them. Clearing conditionAlist lets startGrowing accept the same buffs again.
  stopAll();
  conditionAValues = {};
  conditionAlist.clear();
  for (const BuffPtr& buff : buffs().GetBuffConditionA()) startGrowing(buff);
}

void ConditionBuffManager::startPassiveBuff(const BuffPtr& buff) {
  if (meleeMates.slotOf(*buff)) SetConditionC();
  if (otherMates.slotOf(*buff)) SetConditionD();
  // Off the field nothing begins to grow; StartBuffA can start such a buff later.
  if (object().activeInTree()) startGrowing(buff);
}

// What has grown stays when its buff is removed, so a buff that is added again doesn't grow a second time.
void ConditionBuffManager::startGrowing(const BuffPtr& buff) {
  const std::optional<Slot> slot = byTime.slotOf(*buff);
  const auto isSame = [&buff](const BuffPtr& other) {
    return other->IsSameBuff(buff->Attacker, buff->Script, buff->AddType, buff->AddIndex, buff->AddBuffIndex);
  };
  if (!slot || std::ranges::any_of(conditionAlist, isSame)) return;
  conditionAlist.push_back(buff);
  start(growWithTime(*slot, buff->Script->Value, buff->Script->Timer));
}

// Waits first, then adds: a step of 2 every 3 seconds gives 2 after 3 seconds and 20 after 30,
// where it ends. Buffs for the same slot add to the same value.
Sequence ConditionBuffManager::growWithTime(Slot slot, float step, float interval) {
  for (int i = 0; i < maxSteps; ++i) {
    co_await seconds(interval);
    conditionAValues[slot] += step;
  }
}

void ConditionBuffManager::RefreshConditionBuff() {
  RefreshConditionB();
  RefreshConditionCD();
}

// This unit is one of those that its enemies count, so it is their B that is refreshed here, not
// its own.
void ConditionBuffManager::RefreshConditionB() {
  for (const GameObject& enemy : enemiesOf(object()))
    if (const auto conditions = enemy->get<ConditionBuffManager>()) conditions->SetConditionB();
}

void ConditionBuffManager::RefreshConditionCD() {
  for (const GameObject& mate : teamOf(object()))
    if (const auto conditions = mate->get<ConditionBuffManager>()) {
      conditions->SetConditionC();
      conditions->SetConditionD();
    }
}

// Avoids needless counting: all units are refreshed at each entrance and each death, but few carry such buffs.
bool ConditionBuffManager::carries(const ConditionFamily& family) const { return times(1, family) != Values{}; }

void ConditionBuffManager::SetConditionB() {
  const int enemies = carries(byEnemies) && battle::targets() ? battle::targets()->getEnemyTeamCount(object()) : 0;
  conditionBValues = times(float(enemies), byEnemies);
}

void ConditionBuffManager::SetConditionC() {
  conditionCValues = times(carries(meleeMates) ? float(GetTeamCount(true)) : 0, meleeMates);
}

void ConditionBuffManager::SetConditionD() {
  conditionDValues = times(carries(otherMates) ? float(GetTeamCount(false)) : 0, otherMates);
}

int ConditionBuffManager::GetTeamCount(bool isMelee) const {
  int count = 0;
  for (const GameObject& mate : teamOf(object())) {
    const StageUnitStatus& status = *mate->get<StageUnitStatus>();
    // Leaves out the unit itself and those for which isEnd holds: a melee unit with two active
    // melee mates gets 2, not 3.
    if (mate.get() != &object() && !status.isEnd() && status.getUnit()->IsMelee() == isMelee) ++count;
  }
  return count;
}

void ConditionBuffManager::SetConditionE(int currentHp, int maxHp) {
  // Share of lost hit points: 300 of 1200 left gives 1 - 0.25 = 0.75, so a buff value of 40 yields
  // 30. A maximum of 0 yields 0 instead of a division by zero.
  conditionEValues = times(maxHp > 0 ? 1 - float(currentHp) / float(maxHp) : 0, hpLost);
}

void ConditionBuffManager::SetConditionF(const StageBuffHandler& attacker) {
  const Ref<const StageBuffHandler> key = attacker;
  auto hits = std::ranges::find_if(conditionFCounts, [&key](const Hits& known) { return known.attacker == key; });
  if (hits == conditionFCounts.end()) hits = conditionFCounts.insert(hits, Hits{key});
  // The limit holds per attacker: with a value of 2, 12 hits by one attacker take 18, and a second
  // attacker can add its own 18. The attacker's buff values count as they are at each hit and
  // aren't worked out again later.
  if (hits->count >= maxHits) return;
  ++hits->count;
  for (std::size_t slot = 0; slot < slots; ++slot) conditionFValues[slot] += attacker.getBuffValue(byHits.kinds[slot]);
}

void ConditionBuffManager::IncConditionGCount() { countUp(conditionG, deaths); }
void ConditionBuffManager::IncConditionHCount() { countUp(conditionH, kills); }
void ConditionBuffManager::IncConditionJCount() { countUp(conditionJ, teamDeaths); }
void ConditionBuffManager::DecConditionGCount(Slot slot) { countDown(conditionG, deaths, slot); }
void ConditionBuffManager::DecConditionHCount(Slot slot) { countDown(conditionH, kills, slot); }
void ConditionBuffManager::DecConditionJCount(Slot slot) { countDown(conditionJ, teamDeaths, slot); }

void ConditionBuffManager::countUp(Tally& tally, const ConditionFamily& family) {
  if (const float percent = buffs().getBuffValue(family.kinds[HP]); percent > 0)
    object().get<StageAnimationHandler>()->playRegenHPRate(percent);
  // A slot counts only while its buff is there, so a kill before the buff came adds nothing later.
  // Counts stop at 10: with a value of 3, 12 kills give 30.
  for (std::size_t slot = family.hpOnlyHeals ? ATK : HP; slot < slots; ++slot)
    if (buffs().getBuffExist(family.kinds[slot])) tally.counts[slot] = std::min(tally.counts[slot] + 1, maxSteps);
  evaluate(tally, family);
}

void ConditionBuffManager::countDown(Tally& tally, const ConditionFamily& family, Slot slot) {
  // Lowers a single slot, whereas countUp may raise several, and stops at 0.
  tally.counts[slot] = std::max(tally.counts[slot] - 1, 0);
  evaluate(tally, family);
}

void ConditionBuffManager::evaluate(Tally& tally, const ConditionFamily& family) {
  // Starts afresh from the counts, so a changed buff value applies to earlier counts as well once
  // this runs: 4 counts go from 12 to 20 if the value has risen from 3 to 5.
  for (std::size_t slot = 0; slot < slots; ++slot)
    tally.values[slot] = buffs().getBuffValue(family.kinds[slot]) * float(tally.counts[slot]);
}
