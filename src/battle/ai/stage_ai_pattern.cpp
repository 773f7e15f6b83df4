#include "battle/ai/stage_ai_pattern.h"

#include <algorithm>

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/random.h"
#include "engine/scene/scene_object.h"

using namespace engine;

namespace {

using Order = StageAIPattern::Order;

constexpr float nearby = 3.5f;  // radius within which a random target is chosen

using Fighter = const StageAIHandler&;
using Chooser = const StageAIHandler*;

const HeroBattleData* numbersOf(Chooser chooser) { return chooser ? chooser->battleData.get() : nullptr; }

double squaredDistance(Fighter unit, Chooser chooser) {
  return chooser ? lengthSquared(unit.object().position() - chooser->object().position()) : 0;
}
double shareLeft(Fighter unit, Chooser) { return float(unit.status->curHp) / float(unit.status->GetBaseHP()); }
double maxHp(Fighter unit, Chooser) { return unit.battleData->GetBaseMaxHP(); }
double movingSpeed(Fighter unit, Chooser) { return unit.battleData->GetMovingSpeed(); }
double attackSpeed(Fighter unit, Chooser) { return unit.battleData->GetBaseATKSpeed(); }
double criticalRate(Fighter unit, Chooser) { return unit.battleData->GetBaseCriticalRate(); }
double attack(Fighter unit, Chooser chooser) { return unit.battleData->GetBaseATK(numbersOf(chooser)); }
double defence(Fighter unit, Chooser chooser) { return unit.battleData->GetBaseDEF(numbersOf(chooser)); }
double attackAndSpeed(Fighter unit, Chooser) { return attack(unit, {}) + attackSpeed(unit, {}); }
double hpAndDefence(Fighter unit, Chooser chooser) { return maxHp(unit, chooser) + defence(unit, chooser); }
void keep(bool (*fits)(const StageUnitScript&), const Units& candidates, Units& result) {
  for (const GameObject& candidate : candidates)
    if (fits(*StageAIHandler::of(candidate)->unit)) result.push_back(candidate);
}

// Keeps all candidates that share the first place.
void keepBest(const Order& order, const GameObject& chooser, const Units& candidates, Units& result) {
  const StageAIHandler* const ai = StageAIHandler::of(chooser);
  double best = 0;
  for (const GameObject& candidate : candidates) {
    const double key = order.key(*StageAIHandler::of(candidate), ai);
    if (!result.empty() && key > best) continue;
    if (key < best) result.clear();
    best = key;
    result.push_back(candidate);
  }
}

// Keeps all candidates whose share of hit points lies in the same tenth as the best one's. The best comes first.
void keepBestTenth(const Order& order, const Units& candidates, Units& result) {
  const auto key = [&order](const GameObject& unit) { return order.key(*StageAIHandler::of(unit), {}); };
  const auto tenth = [&key](const GameObject& unit) { return truncated(float(key(unit)) * 10); };
  result = candidates;
  if (result.empty()) return;
  std::ranges::stable_sort(result, {}, key);
  std::erase_if(result, [&, best = tenth(result[0])](const GameObject& unit) { return tenth(unit) != best; });
}

void keepOneNearby(const GameObject& chooser, const Units& candidates, Units& result) {
  for (const GameObject& candidate : candidates)
    if (squaredDistance(*StageAIHandler::of(candidate), StageAIHandler::of(chooser)) < nearby * nearby)
      result.push_back(candidate);
  if (result.empty()) return;
  const GameObject chosen = result[std::size_t(randomInt(0, int(result.size())))];
  result.assign(1, chosen);
}

void keepTargetsOfFriends(const GameObject& chooser, const Units& candidates, Units& result) {
  Units attacked;
  for (const GameObject& each : teamOf(chooser))
    if (const GameObject& target = StageAIHandler::of(each)->target; target && each != chooser)
      attacked.push_back(target);
  for (const GameObject& candidate : candidates)
    if (std::ranges::count(attacked, candidate) > 0) result.push_back(candidate);
}

}  // namespace

const Order StageAIPattern::distanceAscending{squaredDistance, false};
const Order StageAIPattern::distanceDescending{squaredDistance, true};
const Order StageAIPattern::basemaxhpDescending{maxHp, true};
const Order StageAIPattern::currenthpAscending{shareLeft, false, true};
const Order StageAIPattern::currenthpDescending{shareLeft, true, true};
const Order StageAIPattern::movingspeedAscending{movingSpeed, false};
const Order StageAIPattern::movingspeedDescending{movingSpeed, true};
const Order StageAIPattern::baseatkspeedAscending{attackSpeed, false};
const Order StageAIPattern::baseatkspeedDescending{attackSpeed, true};
const Order StageAIPattern::normalatkdamageAscending{attack, false};
const Order StageAIPattern::normalatkdamageDescending{attack, true};
const Order StageAIPattern::basedefAscending{defence, false};
const Order StageAIPattern::basedefDescending{defence, true};
const Order StageAIPattern::baseatkAscending{attack, false};
const Order StageAIPattern::baseatkDescending{attack, true};
const Order StageAIPattern::baseatkAndAtkspeedAscending{attackAndSpeed, false};
const Order StageAIPattern::baseatkAndAtkspeedDescending{attackAndSpeed, true};
const Order StageAIPattern::basemaxhpAndbasedefAscending{hpAndDefence, false};
const Order StageAIPattern::basemaxhpAndbasedefDescending{hpAndDefence, true};
const Order StageAIPattern::BaseCriticalRateAscending{criticalRate, false};
const Order StageAIPattern::BaseCriticalRateDescending{criticalRate, true};

GameObject Order::first(const Units& units, const GameObject& chooser) const {
  const StageAIHandler* const ai = StageAIHandler::of(chooser);
  const GameObject* found = nullptr;
  double best = 0;
  for (const GameObject& unit : units) {
    const double key = this->key(*StageAIHandler::of(unit), ai);
    if (found && !(key < best)) continue;
    found = &unit;
    best = key;
  }
  return found ? *found : nullptr;
}

const Order* StageAIPattern::orderOf(PatternScript::TARGET rule) {
  using enum PatternScript::TARGET;
  switch (rule) {
    case ENEMY_CLOSEST: return &distanceAscending;
    case ENEMY_MAX_HP_HIGH: return &basemaxhpDescending;
    case ENEMY_CURRENT_HP_HIGH: return &currenthpDescending;
    case ENEMY_CURRENT_HP_LOW: return &currenthpAscending;
    case ENEMY_MOVE_SPEED_HIGH: return &movingspeedDescending;
    case ENEMY_MOVE_SPEED_LOW: return &movingspeedAscending;
    case ENEMY_ATK_SPEED_HIGH: return &baseatkspeedDescending;
    case ENEMY_ATK_SPEED_LOW: return &baseatkspeedAscending;
    case ENEMY_ATK_DAMAGE_HIGH: return &normalatkdamageDescending;
    case ENEMY_ATK_DAMAGE_LOW: return &normalatkdamageAscending;
    case ENEMY_ATK_BASE_DEF_HIGH: return &basedefDescending;
    case ENEMY_ATK_BASE_DEF_LOW: return &basedefAscending;
    case ENEMY_BASE_ATK_HIGH: return &baseatkDescending;
    case ENEMY_BASE_ATK_LOW: return &baseatkAscending;
    default: return nullptr;
  }
}

void StageAIPattern::findTargets(const GameObject& unit, const Units& candidates, PatternScript::TARGET rule,
                                 Units& result) {
  using enum PatternScript::TARGET;
  result.clear();
  if (const Order* order = orderOf(rule))
    return order->isByTenths ? keepBestTenth(*order, candidates, result) : keepBest(*order, unit, candidates, result);
  using Row = const StageUnitScript&;
  switch (rule) {
    case ENEMY_MAN: return keep([](Row row) { return row.sex == Unit::SEX::MAN; }, candidates, result);
    case ENEMY_WOMAN: return keep([](Row row) { return row.sex == Unit::SEX::WOMAN; }, candidates, result);
    case ENEMY_ATK_TYPE_MELEE: return keep([](Row row) { return row.IsMelee(); }, candidates, result);
    case ENEMY_ATK_TYPE_RANGE: return keep([](Row row) { return !row.IsMelee(); }, candidates, result);
    case ENEMY_BOSS: return keep([](Row row) { return row.kind == Unit::KIND::BOSS; }, candidates, result);
    case BOMB: return keep([](Row row) { return row.bomb == Unit::BOMB::AVAILABLE; }, candidates, result);
    case ENEMY_RANDOM_FOR_FIVE_DISTANCE: return keepOneNearby(unit, candidates, result);
    case ENEMY_HAS_ITEM: result = battle::units()->getTargetBoxs(unit); return;
    case ENEMY_HELP_TEAM: return BattleTargetManager::getHPLowestAttacker(unit, candidates, result);
    case ENEMY_TOGETER_ATTACK: return keepTargetsOfFriends(unit, candidates, result);
    default: return;
  }
}
