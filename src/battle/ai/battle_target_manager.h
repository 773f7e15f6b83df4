// Whom a unit hits: with its attack, with a skill of some shape, with its aura, with its explosion. A unit is within a
// shape as soon as its collider is, whatever its size.
#pragma once

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "data/tables/hero_skill.h"
#include "data/tables/pattern_script.h"
#include "engine/base/math.h"

class StageAnimationHandler;

class BattleTargetManager : public engine::Component {
  COMPONENT(BattleTargetManager, engine::Component)

  // None when there is no enemy to attack. Where the rule names several or nobody, the closest.
  GameObject getNormalTarget(const GameObject& unit, PatternScript::TARGET rule) const;
  // The list is left holding those who came into question last.
  GameObject GetChainTarget(const GameObject& unit, Units& candidates) const;

  // These add to the list. A team is its active units, summons aside.
  void getAllNormalTargets(const GameObject& unit, Units& found) const;
  void getOurTeam(const GameObject& unit, Units& found) const;
  void getEnemyTeam(const GameObject& unit, Units& found) const;
  int getEnemyTeamCount(const GameObject& unit) const;  // without those who are just falling
  static bool isEnemy(const GameObject& attacker, const GameObject& defender);

  // These want an empty list.
  void getSkillTarget(const GameObject& unit, engine::Vec3 direction, const HeroSkill& skill, Units& found,
                      StageAnimationHandler& caster, bool isIncludeHide) const;
  void getTargetList(const GameObject& unit, HeroSkill::TARGET kind, Units& found, bool isIncludeHide) const;
  void getPassiveTargetList(const GameObject& unit, HeroSkill::TARGET kind, Units& found) const;
  void getExplosionTarget(const GameObject& unit, float radius, Units& found) const;

  // These clear it first.
  static void getRangeList(const GameObject& unit, const Units& candidates, engine::Vec3 direction,
                           HeroSkill::TYPE shape, float value1, float value2, Units& found);
  // Those who attack the weakest of its friends that is attacked at all.
  static void getHPLowestAttacker(const GameObject& unit, const Units& candidates, Units& found);

  static bool isLine(const GameObject& unit, const GameObject& other, engine::Vec3 direction, float width,
                     float length);
  static bool isFanRange(const GameObject& unit, const GameObject& other, engine::Vec3 direction, float degrees,
                         float radius);
  static bool isCircleRange(const GameObject& unit, const GameObject& other, float radius);
  static float ContAngle(engine::Vec3 fwd, engine::Vec3 targetDir);  // clockwise, from 0 to below 360 degrees
};

// getOurTeam and getEnemyTeam as lists of their own. Empty outside a battle, as in the show room.
Units teamOf(const GameObject& unit);
Units enemiesOf(const GameObject& unit);
