#include "battle/ai/skill_range_manager.h"

#include <algorithm>
#include <limits>

#include "battle/ai/skill_range_handler.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/current_battle.h"
#include "core/assets/object_pool.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(SkillRangeManager)

namespace {

constexpr float bombSeconds = 0.2f;
constexpr float untilRemoved = std::numeric_limits<float>::infinity();

}  // namespace

void SkillRangeManager::SetRange(const GameObject& unit, float eulerY, HeroSkill::TYPE shape, float value1,
                                 float value2) {
  const Ref<SkillRangeHandler> indicator = GetRange(unit, shape);
  if (!indicator) return;
  if (shape == HeroSkill::TYPE::LINE) indicator->SetLine(value1, value2);
  if (shape == HeroSkill::TYPE::FAN) indicator->SetFan(value1, value2);
  if (shape == HeroSkill::TYPE::CIRCLE) indicator->SetCircle(value1);
  indicator->addRange(unit, eulerY, shape != HeroSkill::TYPE::CIRCLE);
  ranges.push_back({unit, indicator, untilRemoved});
}

void SkillRangeManager::SetRangeBombType(const GameObject& unit) {
  const Ref<SkillRangeHandler> indicator = GetRange(unit, HeroSkill::TYPE::CIRCLE);
  if (!indicator) return;
  indicator->SetCircle(StageAIHandler::of(unit)->unit->death_damage_range);
  indicator->addRange(unit, unit->euler().y, false);
  ranges.push_back({unit, indicator, bombSeconds});
}

// Creates an indicator that replaces the unit's old one. Empty for a skill without a shape.
Ref<SkillRangeHandler> SkillRangeManager::GetRange(const GameObject& unit, HeroSkill::TYPE shape) {
  DirectRemoveRange(unit);
  const StageAIHandler* ai = StageAIHandler::of(unit);
  if (!ai || (shape != HeroSkill::TYPE::LINE && shape != HeroSkill::TYPE::FAN && shape != HeroSkill::TYPE::CIRCLE))
    return {};
  const Ref<ObjectPool> pool = ObjectPool::Instance();
  const GameObject shown =
      pool->doInstantiate(pool->loadingprefabs->getPrefab(shape == HeroSkill::TYPE::LINE ? "LineImage" : "FanRange"));
  if (!shown) return {};
  shown->setParent(battle::hub()->getSkillRangeParent(ai->IsBlueTeam()));
  const Ref<SkillRangeHandler> indicator = shown->get<SkillRangeHandler>();
  indicator->SetTeam(ai->IsBlueTeam());
  return indicator;
}

Ref<SkillRangeHandler> SkillRangeManager::takeRange(const GameObject& unit) {
  const auto range = std::ranges::find(ranges, unit, &Range::unit);
  if (range == ranges.end()) return {};
  const Ref<SkillRangeHandler> indicator = range->indicator;
  ranges.erase(range);
  return indicator;
}

void SkillRangeManager::RemoveRange(const GameObject& unit) {
  if (const Ref<SkillRangeHandler> indicator = takeRange(unit)) indicator->removeRange();
}

void SkillRangeManager::DirectRemoveRange(const GameObject& unit) {
  if (const Ref<SkillRangeHandler> indicator = takeRange(unit)) indicator->turnOff();
}

void SkillRangeManager::RemoveAllRange() {
  while (!ranges.empty()) RemoveRange(GameObject(ranges.back().unit));
}

// Removes the indicators of explosions after their time, and those of units that are gone.
void SkillRangeManager::onFrame() {
  std::erase_if(ranges, [](Range& range) {
    range.remainTime -= gameClock().frameTime;
    const bool isUnitGone = range.remainTime == untilRemoved && !(range.unit && range.unit->activeInTree());
    if (range.remainTime > 0 && !isUnitGone) return false;
    if (range.indicator) range.indicator->removeRange();
    return true;
  });
}
