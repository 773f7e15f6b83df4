// Finds the targets of a unit's attack, skill, passive buff or explosion. A unit is within a bar or circle as soon as
// its collider touches it; for a wedge, the collider's nearest point must also lie within the angle.
#pragma once

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "data/tables/hero_skill.h"
#include "data/tables/pattern_script.h"
#include "engine/base/math.h"

class StageAnimationHandler;

class BattleTargetManager : public engine::Component {
  COMPONENT(BattleTargetManager, engine::Component)

  // Returns the enemy to attack, nullptr if there is none. If the rule fits several enemies or none, the closest wins.
  GameObject getNormalTarget(const GameObject& unit, PatternScript::TARGET rule) const;
  // Returns the target of a chain attack: by the unit's target rule, then by the smallest share of hit points. Also
  // removes the candidates that rank lower.
  GameObject GetChainTarget(const GameObject& unit, Units& candidates) const;

  // These append to `found`: the enemies that the unit can target, with summons, or all active units of a team, without
  // summons.
  void getAllNormalTargets(const GameObject& unit, Units& found) const;
  void getOurTeam(const GameObject& unit, Units& found) const;
  void getEnemyTeam(const GameObject& unit, Units& found) const;
  int getEnemyTeamCount(const GameObject& unit) const;  // without the dead
  static bool isEnemy(const GameObject& attacker, const GameObject& defender);

  // `found` must be empty when these are called.
  void getSkillTarget(const GameObject& unit, engine::Vec3 direction, const HeroSkill& skill, Units& found,
                      StageAnimationHandler& caster, bool isIncludeHide) const;
  void getTargetList(const GameObject& unit, HeroSkill::TARGET kind, Units& found, bool isIncludeHide) const;
  void getPassiveTargetList(const GameObject& unit, HeroSkill::TARGET kind, Units& found) const;
  void getExplosionTarget(const GameObject& unit, float radius, Units& found) const;

  // These clear `found` first.
  static void getRangeList(const GameObject& unit, const Units& candidates, engine::Vec3 direction,
                           HeroSkill::TYPE shape, float value1, float value2, Units& found);
  // Finds the candidates that attack the weakest of the unit's friends under attack.
  static void getHPLowestAttacker(const GameObject& unit, const Units& candidates, Units& found);

  static bool isLine(const GameObject& unit, const GameObject& other, engine::Vec3 direction, float width,
                     float length);
  static bool isFanRange(const GameObject& unit, const GameObject& other, engine::Vec3 direction, float degrees,
                         float radius);
  static bool isCircleRange(const GameObject& unit, const GameObject& other, float radius);
  static float ContAngle(engine::Vec3 fwd, engine::Vec3 targetDir);  // clockwise, from 0 to below 360 degrees
};

// Return what getOurTeam and getEnemyTeam find. Empty outside a battle, as in the show room.
Units teamOf(const GameObject& unit);
Units enemiesOf(const GameObject& unit);
