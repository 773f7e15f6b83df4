#include "battle/ai/stage_ai_pattern.h"

#include <algorithm>

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/running_battle.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/random.h"
#include "engine/scene/scene_object.h"

using namespace engine;

namespace {

using Order = StageAIPattern::Order;

constexpr float nearby = 3.5f;  // within which a random choice is made

HeroBattleData& numbersOf(const GameObject& unit) { return *StageAIHandler::of(unit)->battleData; }
const HeroBattleData* opponent(const GameObject& chooser) { return chooser ? &numbersOf(chooser) : nullptr; }

double squaredDistance(const GameObject& unit, const GameObject& chooser) {
  return chooser ? lengthSquared(unit->position() - chooser->position()) : 0;
}
double shareLeft(const GameObject& unit, const GameObject&) {
  const StageUnitStatus& status = *StageAIHandler::of(unit)->status;
  return float(status.curHp) / float(status.GetBaseHP());
}
double maxHp(const GameObject& unit, const GameObject&) { return numbersOf(unit).GetBaseMaxHP(); }
double movingSpeed(const GameObject& unit, const GameObject&) { return numbersOf(unit).GetMovingSpeed(); }
double attackSpeed(const GameObject& unit, const GameObject&) { return numbersOf(unit).GetBaseATKSpeed(); }
double criticalRate(const GameObject& unit, const GameObject&) { return numbersOf(unit).GetBaseCriticalRate(); }
double attack(const GameObject& unit, const GameObject& chooser) {
  return numbersOf(unit).GetBaseATK(opponent(chooser));
}
double defence(const GameObject& unit, const GameObject& chooser) {
  return numbersOf(unit).GetBaseDEF(opponent(chooser));
}
double attackAndSpeed(const GameObject& unit, const GameObject&) { return attack(unit, {}) + attackSpeed(unit, {}); }
double hpAndDefence(const GameObject& unit, const GameObject& chooser) {
  return maxHp(unit, chooser) + defence(unit, chooser);
}

// All that share the first place.
void keepBest(const Order& order, const GameObject& chooser, const Units& candidates, Units& result) {
  double best = 0;
  for (const GameObject& candidate : candidates) {
    const double key = order.key(candidate, chooser);
    if (!result.empty() && key > best) continue;
    if (key < best) result.clear();
    best = key;
    result.push_back(candidate);
  }
}

// All whose hit points lie in the same tenth as those of the first, in their order.
void keepBestTenth(const Order& order, const Units& candidates, Units& result) {
  Found<std::pair<double, std::size_t>> spare;
  auto& ranking = spare.list();
  for (std::size_t i = 0; i < candidates.size(); ++i) ranking.emplace_back(order.key(candidates[i], {}), i);
  if (ranking.empty()) return;

  const auto tenth = [](const auto& entry) { return truncated(float(entry.first) * 10); };
  const int best = tenth(*std::ranges::min_element(ranking));
  std::erase_if(ranking, [&](const auto& entry) { return tenth(entry) != best; });
  std::ranges::sort(ranking);
  for (const auto& entry : ranking) result.push_back(candidates[entry.second]);
}

void keepOneNearby(const GameObject& chooser, const Units& candidates, Units& result) {
  for (const GameObject& candidate : candidates)
    if (squaredDistance(candidate, chooser) < nearby * nearby) result.push_back(candidate);
  if (result.empty()) return;
  const GameObject chosen = result[std::size_t(randomInt(0, int(result.size())))];
  result.assign(1, chosen);
}

void keepTargetsOfFriends(const GameObject& chooser, const Units& candidates, Units& result) {
  SpareUnits friends, attacked;
  running::targets()->getOurTeam(chooser, *friends);
  for (const GameObject& each : *friends)
    if (const GameObject& target = StageAIHandler::of(each)->target; target && each != chooser)
      attacked->push_back(target);
  std::ranges::sort(*attacked, {}, &GameObject::slot);
  for (const GameObject& candidate : candidates)
    if (std::ranges::binary_search(*attacked, candidate.slot(), {}, &GameObject::slot)) result.push_back(candidate);
}

}  // namespace

const Order StageAIPattern::distanceAscending{squaredDistance, false};
const Order StageAIPattern::distanceDescending{squaredDistance, true};
const Order StageAIPattern::basemaxhpDescending{maxHp, true};
const Order StageAIPattern::currenthpAscending{shareLeft, false};
const Order StageAIPattern::currenthpDescending{shareLeft, true};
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
  const GameObject* found = nullptr;
  double best = 0;
  for (const GameObject& unit : units) {
    const double key = this->key(unit, chooser);
    if (found && !(key < best)) continue;
    found = &unit;
    best = key;
  }
  return found ? *found : nullptr;
}

void StageAIPattern::findTargets(const GameObject& unit, const Units& candidates, PatternScript::TARGET rule,
                                 Units& result) {
  using enum PatternScript::TARGET;
  using Row = const StageUnitScript&;
  const auto best = [&](const Order& order) { keepBest(order, unit, candidates, result); };
  const auto all = [&](bool (*fits)(Row)) {
    for (const GameObject& candidate : candidates)
      if (fits(*StageAIHandler::of(candidate)->unit)) result.push_back(candidate);
  };

  result.clear();
  switch (rule) {
    case ENEMY_CLOSEST: return best(distanceAscending);
    case ENEMY_MAX_HP_HIGH: return best(basemaxhpDescending);
    case ENEMY_MOVE_SPEED_HIGH: return best(movingspeedDescending);
    case ENEMY_MOVE_SPEED_LOW: return best(movingspeedAscending);
    case ENEMY_ATK_SPEED_HIGH: return best(baseatkspeedDescending);
    case ENEMY_ATK_SPEED_LOW: return best(baseatkspeedAscending);
    case ENEMY_ATK_DAMAGE_HIGH: return best(normalatkdamageDescending);
    case ENEMY_ATK_DAMAGE_LOW: return best(normalatkdamageAscending);
    case ENEMY_ATK_BASE_DEF_HIGH: return best(basedefDescending);
    case ENEMY_ATK_BASE_DEF_LOW: return best(basedefAscending);
    case ENEMY_BASE_ATK_HIGH: return best(baseatkDescending);
    case ENEMY_BASE_ATK_LOW: return best(baseatkAscending);
    case ENEMY_CURRENT_HP_HIGH: return keepBestTenth(currenthpDescending, candidates, result);
    case ENEMY_CURRENT_HP_LOW: return keepBestTenth(currenthpAscending, candidates, result);

    case ENEMY_MAN: return all([](Row row) { return row.sex == Unit::SEX::MAN; });
    case ENEMY_WOMAN: return all([](Row row) { return row.sex == Unit::SEX::WOMAN; });
    case ENEMY_ATK_TYPE_MELEE: return all([](Row row) { return row.IsMelee(); });
    case ENEMY_ATK_TYPE_RANGE: return all([](Row row) { return !row.IsMelee(); });
    case ENEMY_BOSS: return all([](Row row) { return row.kind == Unit::KIND::BOSS; });
    case BOMB: return all([](Row row) { return row.bomb == Unit::BOMB::AVAILABLE; });

    case ENEMY_RANDOM_FOR_FIVE_DISTANCE: return keepOneNearby(unit, candidates, result);
    case ENEMY_HAS_ITEM: result = running::units()->getTargetBoxs(unit); return;
    case ENEMY_HELP_TEAM: return BattleTargetManager::getHPLowestAttacker(unit, candidates, result);
    case ENEMY_TOGETER_ATTACK: return keepTargetsOfFriends(unit, candidates, result);
    default: return;
  }
}
