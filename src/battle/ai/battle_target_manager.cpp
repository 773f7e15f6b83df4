#include "battle/ai/battle_target_manager.h"

#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/ai/stage_ai_pattern.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/stage_unit_script.h"

using namespace engine;

REGISTER(BattleTargetManager)

namespace {

using Rule = PatternScript::TARGET;

constexpr float castHeight = 0.5f;
// Radius of the sphere that is cast to test whether a collider lies within a circle.
constexpr float probeRadius = 0.5f;

bool isBlue(const GameObject& unit) {
  const StageAIHandler* ai = StageAIHandler::of(unit);
  return ai && ai->IsBlueTeam();
}

bool isFallen(const GameObject& unit) { return StageAIHandler::of(unit)->status->isDie(); }

void addActive(bool blue, bool isIncludeSummon, Units& found) {
  const StageUnitController& units = *battle::units();
  blue ? units.GetBlueTeam(isIncludeSummon, found) : units.GetRedTeam(isIncludeSummon, found);
}

void addLiving(bool blue, Units& found) {
  const StageUnitController& units = *battle::units();
  blue ? units.GetBlueTeamPassiveTarget(false, found) : units.GetRedTeamPassiveTarget(false, found);
}

void addTargets(bool blue, const GameObject& attacker, bool isIncludeSummon, bool isIncludeHide, Units& found) {
  const StageUnitController& units = *battle::units();
  blue ? units.GetBlueTeamTarget(attacker, isIncludeSummon, isIncludeHide, found)
       : units.GetRedTeamTarget(attacker, isIncludeSummon, isIncludeHide, found);
}

// Adds the unit's own team. Of the red team, only units that have entered the fight count.
void addOwnSide(const GameObject& unit, bool isIncludeHide, Units& found) {
  isBlue(unit) ? addActive(true, false, found) : addTargets(false, unit, false, isIncludeHide, found);
}

// Keeps only the unit with the smallest share of hit points. `unit` itself counts only if it is alone.
void keepWeakest(const GameObject& unit, Units& team) {
  if (team.size() > 1) std::erase(team, unit);
  if (team.size() > 1) team.assign(1, StageAIPattern::currenthpAscending.first(team));
}

void narrow(const GameObject& unit, Rule rule, Units& units) {
  Units best;
  StageAIPattern::findTargets(unit, units, rule, best);
  if (!best.empty()) units = best;
}

bool isFriend(const StageAIHandler& ai, const GameObject& other) {
  const StageAIHandler* its = StageAIHandler::of(other);
  return its && its != &ai && its->team == ai.team && other->active() && !its->isBlueSummon && !its->isRedSummon;
}

Vec3 castOrigin(const GameObject& unit) { return {unit->position().x, castHeight, unit->position().z}; }

// Casts against the collider of `other` alone, which is cheaper than a query of the whole scene.
bool sweepTouches(const GameObject& other, Vec3 origin, float radius, Vec3 direction, float length) {
  const StageAIHandler* ai = StageAIHandler::of(other);
  const Ref<Collider> collider = ai ? ai->collider : other->get<Collider>();
  if (!collider || !collider->activeAndEnabled() || !isIn(queryLayers, other->layer)) return false;
  return collider->solid().cast(origin, radius, normalized(direction), std::max(length, 0.f)).has_value();
}

}  // namespace

GameObject BattleTargetManager::getNormalTarget(const GameObject& unit, Rule rule) const {
  Units candidates;
  getAllNormalTargets(unit, candidates);
  narrow(unit, rule, candidates);
  return StageAIPattern::distanceAscending.first(candidates, unit);
}

GameObject BattleTargetManager::GetChainTarget(const GameObject& unit, Units& candidates) const {
  if (candidates.size() == 1) return candidates.front();
  const TableRow<PatternScript> pattern = PatternScript::GET(StageAIHandler::of(unit)->unit->pattern_id);
  const Rule rule = pattern ? pattern->target : Rule::INVALID;
  if (rule != Rule::ENEMY_HAS_ITEM) narrow(unit, rule, candidates);  // this rule returns boxes, not candidates
  narrow(unit, Rule::ENEMY_CURRENT_HP_LOW, candidates);
  return candidates.empty() ? nullptr : candidates.front();
}

void BattleTargetManager::getAllNormalTargets(const GameObject& unit, Units& found) const {
  addTargets(!isBlue(unit), unit, true, false, found);
}

void BattleTargetManager::getOurTeam(const GameObject& unit, Units& found) const {
  addActive(isBlue(unit), false, found);
}

void BattleTargetManager::getEnemyTeam(const GameObject& unit, Units& found) const {
  addActive(!isBlue(unit), false, found);
}

int BattleTargetManager::getEnemyTeamCount(const GameObject& unit) const {
  return int(std::ranges::count_if(
      enemiesOf(unit), [](const GameObject& enemy) { return !StageAIHandler::of(enemy)->status->isEnd(); }));
}

bool BattleTargetManager::isEnemy(const GameObject& attacker, const GameObject& defender) {
  const StageAIHandler *one = StageAIHandler::of(attacker), *other = StageAIHandler::of(defender);
  return one && other && one->team != other->team;
}

void BattleTargetManager::getSkillTarget(const GameObject& unit, Vec3 direction, const HeroSkill& skill, Units& found,
                                         StageAnimationHandler& caster, bool isIncludeHide) const {
  if (skill.IsTargetNoRangeCheck()) return getTargetList(unit, skill.Target, found, isIncludeHide);
  Units candidates;
  getTargetList(unit, skill.Target, candidates, isIncludeHide);
  getRangeList(unit, candidates, direction, skill.Type, caster.GetSkillValue1(skill), caster.GetSkillValue2(skill),
               found);
}

void BattleTargetManager::getTargetList(const GameObject& unit, HeroSkill::TARGET kind, Units& found,
                                        bool isIncludeHide) const {
  using enum HeroSkill::TARGET;
  switch (kind) {
    case ENEMY: return addTargets(!isBlue(unit), unit, true, isIncludeHide, found);
    case SELF: return found.push_back(unit);
    case TEAM:
      getOurTeam(unit, found);
      std::erase(found, unit);
      return;
    case SELF_AND_TEAM: return addOwnSide(unit, isIncludeHide, found);
    case TEAM_LOW_HP:
      addOwnSide(unit, isIncludeHide, found);
      std::erase_if(found, isFallen);  // the dead can't be healed, though they stay on the field for a while
      return keepWeakest(unit, found);
    case TEAM_LOW_HP_ENEMY_ONE:
    case TEAM_LOW_HP_ENEMY_ALL: {
      Units enemies;
      addTargets(!isBlue(unit), unit, false, isIncludeHide, enemies);
      getHPLowestAttacker(unit, enemies, found);
      if (kind == TEAM_LOW_HP_ENEMY_ONE && found.size() > 1) found.resize(1);
      return;
    }
    default: return;
  }
}

void BattleTargetManager::getPassiveTargetList(const GameObject& unit, HeroSkill::TARGET kind, Units& found) const {
  using enum HeroSkill::TARGET;
  const bool blue = isBlue(unit);
  switch (kind) {
    case ENEMY: return blue ? battle::units()->getNextMobs(found) : addLiving(true, found);
    case SELF: return found.push_back(unit);
    case TEAM:
      addLiving(blue, found);
      std::erase(found, unit);
      return;
    case SELF_AND_TEAM: return addLiving(blue, found);
    case TEAM_LOW_HP: addLiving(blue, found); return keepWeakest(unit, found);
    default: return;
  }
}

void BattleTargetManager::getExplosionTarget(const GameObject& unit, float radius, Units& found) const {
  addActive(!isBlue(unit), true, found);
  std::erase_if(found, [&](const GameObject& other) { return !isCircleRange(unit, other, radius); });
}

void BattleTargetManager::getRangeList(const GameObject& unit, const Units& candidates, Vec3 direction,
                                       HeroSkill::TYPE shape, float value1, float value2, Units& found) {
  const auto isInside = [&](const GameObject& other) {
    switch (shape) {
      case HeroSkill::TYPE::LINE: return isLine(unit, other, direction, value1, value2);
      case HeroSkill::TYPE::FAN: return isFanRange(unit, other, direction, value1, value2);
      case HeroSkill::TYPE::CIRCLE: return isCircleRange(unit, other, value1);
      default: return false;
    }
  };
  found.clear();
  std::ranges::copy_if(candidates, std::back_inserter(found), isInside);
}

void BattleTargetManager::getHPLowestAttacker(const GameObject& unit, const Units& candidates, Units& found) {
  const StageAIHandler& helper = *StageAIHandler::of(unit);
  Units victims;
  found.clear();
  for (const GameObject& candidate : candidates) {
    const StageAIHandler& attacker = *StageAIHandler::of(candidate);
    if (!isFriend(helper, attacker.target) || isFallen(attacker.target)) continue;
    if (attacker.buffHandler->CheckDontTarget(unit)) continue;
    found.push_back(candidate);
    victims.push_back(attacker.target);
  }
  const GameObject weakest = StageAIPattern::currenthpAscending.first(victims);
  std::erase_if(found, [&](const GameObject& attacker) { return StageAIHandler::of(attacker)->target != weakest; });
}

bool BattleTargetManager::isLine(const GameObject& unit, const GameObject& other, Vec3 direction, float width,
                                 float length) {
  return other && sweepTouches(other, castOrigin(unit), width / 2, direction, length - width / 2);
}

bool BattleTargetManager::isFanRange(const GameObject& unit, const GameObject& other, Vec3 direction, float degrees,
                                     float radius) {
  return isCircleRange(unit, other, radius) &&
         angleBetween(direction, StageAIHandler::of(unit)->aniHandler->GetDirectionVector(other)) <= degrees / 2;
}

bool BattleTargetManager::isCircleRange(const GameObject& unit, const GameObject& other, float radius) {
  if (!other) return false;
  const Vec3 origin = castOrigin(unit);
  return sweepTouches(other, origin, probeRadius, other->position() - origin, radius - probeRadius);
}

float BattleTargetManager::ContAngle(Vec3 fwd, Vec3 targetDir) {
  const float angle = angleBetween(fwd, targetDir);
  const bool isLeft = engine::dot(engine::cross(fwd, targetDir), axis::up) < 0;
  return isLeft && angle > 0.0001f ? 360 - angle : angle;
}

Units teamOf(const GameObject& unit) {
  Units team;
  if (battle::targets()) battle::targets()->getOurTeam(unit, team);
  return team;
}

Units enemiesOf(const GameObject& unit) {
  Units enemies;
  if (battle::targets()) battle::targets()->getEnemyTeam(unit, enemies);
  return enemies;
}
