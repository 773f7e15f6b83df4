// What a unit is up to: its side, its target, its way over the floor and its entrance. Each frame in which the unit is
// free to act it lets its extension choose between a skill, an attack and a walk.
#pragma once

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "data/tables/pattern_script.h"
#include "engine/base/event.h"
#include "engine/base/math.h"

class HeroBattleData;
class HeroSkill;
class IExtensionAIHandler;
class StageAnimationHandler;
class StageBuffHandler;
class StageResourceManager;
class StageUnitScript;
class StageUnitStatus;
namespace commands {
struct ManualMove;
struct Turn;
struct Walk;
}  // namespace commands

class StageAIHandler : public engine::Component {
  COMPONENT(StageAIHandler, engine::Component)

  enum TEAM { BLUE = 0, RED = 1 };  // blue is the player's side

  // The handler of a unit without a search, and through its links the unit's other components. Null when the unit is
  // gone or has none.
  static StageAIHandler* of(const GameObject& go);

  // There from the unit's first activation on, or from its entry in a team.
  engine::Ref<StageUnitStatus> status;
  TableRow<StageUnitScript> unit;
  engine::Ref<StageAnimationHandler> aniHandler;
  engine::Ref<StageBuffHandler> buffHandler;
  engine::Ref<HeroBattleData> battleData;
  engine::Ref<engine::Collider> collider;
  void findSiblings();

  // There from its first frame on, or from the start of its AI.
  engine::Ref<IExtensionAIHandler> extensionAI;
  TableRow<PatternScript> pattern;  // without one it never acts
  static inline engine::Ref<StageResourceManager> resourcemanager;

  // Its side.
  TEAM team = BLUE;
  void SetTeam(bool isBlue) { team = isBlue ? BLUE : RED; }
  bool IsBlueTeam() const { return team == BLUE; }
  bool IsRedTeam() const { return team == RED; }
  bool isBlueSummon = false;
  bool isRedSummon = false;
  GameObject summonOwner;

  // Whether it acts.
  bool isPause = true;
  bool isAIStart = false;
  bool isChanceNormalAtk = false;       // a burst of attacks is due as soon as the target is within reach
  bool isChainAttackDirection = false;  // it stands in the cut-scene of a chain attack
  bool isSuperMonsterPart = false;      // parts never decide
  bool isStart() const { return isAIStart; }
  bool isEnd() const { return isEnd_; }
  bool IsInitORCome() const;  // still entering
  void startAI();             // a second time it only goes on
  void setHeroEnd();          // for good
  void initUnitState();
  void reset();
  void resetAI();

  // Whom it attacks.
  GameObject target;
  GameObject nextTarget;  // takes over with the next decision
  GameObject interactionTarget;
  bool isInteractionMode = false;
  void TargetSetting(PatternScript::TARGET rule);
  void setTarget(const GameObject& g);
  void findTarget() { findTarget(targetRule()); }  // not in the middle of an attack
  void findTarget(PatternScript::TARGET rule);
  void retargeting() { TargetSetting(targetRule()); }
  void retargetInDamage(const GameObject& attacker);
  void CheckDontTarget();  // lets go of those who have hidden
  void RemoveTarget() { target = nextTarget = nullptr; }
  void setTargetSkillEnd();  // whoever takes precedence, or waits to be next
  bool isProvoked() const;
  void SetInteractionMode(const GameObject& interaction, bool isOn);
  engine::Ref<StageAnimationHandler> GetTargetAnimationHandler() const;
  static bool IsMostFarTargetSkill(const HeroSkill& skill);
  GameObject GetMostFarTarget() const;

  // Attacks and skills. The lists must come empty.
  void doPattern(const PatternScript& row);
  float commonAttack(int skillIndex);  // its seconds
  void getDamageTarget(Units& targets) const;
  void getSkillTarget(const HeroSkill& skill, Units& targets, bool isInclueHide) const;
  void getExplosionTarget(Units& targets) const;
  void setSkillEnd(bool isFix);
  void playMiss();
  bool AddEvadeCount();

  // Walking. A moving speed times the row's `hero_move_range_value` gives units of the world per second.
  engine::Ref<engine::NavAgent> navAgnt;
  engine::Ref<engine::NavObstacle> navObstacle;
  bool isDirectMove = false;   // it walks straight on into a new section
  bool isSectionMove = false;  // and may go on doing so
  bool isReduceSpeed = false;
  float reduceSpeed = 0;  // takes the place of its moving speed
  void CreateNavMesh();
  void ScalingNavMesh();
  void TurnNavMesh(bool isOn, bool isStop);
  void startMoveToTarget();
  void stopMoveToTarget();
  void stopMoveToTargetPhycis();  // and leaves the unit to physics: the agent is off
  void Warp(engine::Vec3 position);
  float getMovingSpeed() const;
  // How much of that distance lies before the wall.
  float checkCollision(engine::Vec3 direction, float distance) const;
  engine::Sequence DirectMoveBeforeAttack(float speed, float maxDistance);  // both in units of the world
  float GetReduceSpeed(float speed, float t) const;
  void OffSectionMove() { isSectionMove = false; }
  void OffReduceSpeed() { isReduceSpeed = false; }

  void commandMoveTarget(const commands::Walk& walk);
  void commandPlayTurn(const commands::Turn& turn);
  void commandManualMove(const commands::ManualMove& move);

  // All units at once.
  static void startAllAI();
  static void startAllAINextEvent();
  static void MoveMobs();  // those of the wave enter
  static void startHeroAI();
  static void pauseHeroAI();
  static void resumeHeroAI();
  static void pauseAllAI();
  static void resumeAllAI();
  static void setHeroIdle();

  // Its entrance, as the map has it.
  int placeWave = 0;
  float Delay = 0;  // seconds after its wave begins
  int StartDistance = 0;
  bool isPreLoading = false;  // it stands there ahead of its wave
  bool isLineOut = false;     // it stays outside the fight, and walks off in the end
  bool isJump = false;
  bool isParabolic = false;
  float parabolicD = 0, parabolicH = 0, parabolicT = 0;  // distance, height, seconds
  bool isFenceGroup = false;
  bool IsSpecialMove = false;
  bool isMobItem = false;
  void SetData(int wave, float delay, int startDis, bool preloading);
  void SetParabolicValue(float paraD, float paraH, float paraT);
  void SetFenceGroup() { isFenceGroup = true; }
  void SetSpecialMove() { IsSpecialMove = true; }
  void SetMobItem() { isMobItem = true; }
  void setDeactiveDelay(float seconds);

  bool isStartMobMove = false;  // a unit enters once
  bool isAddMobsList = false;
  engine::Event<> OnStartAIEvent;  // its entrance begins
  void startMobMove();
  void mobMoveStartSetting();
  void mobMoveEndSetting();
  void addMobsList();  // from now on it is a target
  void StartAIEvent() const { OnStartAIEvent(); }
  void StartHP();
  void StartShadow();
  void StartMobItem();

  engine::Sequence PlayAutoSkill(float interval);
  void PlayAutoSkillMobStop();
  engine::Sequence PlayLineOutMobOut();

  void onAdded() override;
  void onCreated() override { findSiblings(); }
  void onStarted() override { setUp(); }
  void onFrame() override;

 private:
  void setUp();
  void startFirstTime();
  void startBuffs();
  bool canUpdateAI() const;
  PatternScript::TARGET targetRule() const;
  bool takeForcedTarget();
  bool mayWalk() const;
  void playMobMove();
  void setDeactive();

  bool isEnd_ = false;
};
