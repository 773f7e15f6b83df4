// AI of a unit: its side, its target, its movement and its entrance. In each frame in which the unit is free to act,
// `extensionAI` chooses between a skill, an attack and a walk.
//
// All fields may be read from outside, but only this class changes them. There are two exceptions: `extensionAI` also
// changes `nextTarget` and `isChanceNormalAtk`.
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

  // Returns the unit's handler without a search of its components. The links below lead to the other components.
  // nullptr if the unit is gone or has no handler.
  static StageAIHandler* of(const GameObject& go);

  // ---- Links: set only by findSiblings and setUp

  // nullptr until the unit is first active or joins a team, whichever comes first.
  engine::Ref<StageUnitStatus> status;
  TableRow<StageUnitScript> unit;
  engine::Ref<StageAnimationHandler> aniHandler;
  engine::Ref<StageBuffHandler> buffHandler;
  engine::Ref<HeroBattleData> battleData;
  engine::Ref<engine::Collider> collider;
  void findSiblings();

  // nullptr until the unit's first frame, its entrance or the start of its AI, whichever comes first.
  engine::Ref<IExtensionAIHandler> extensionAI;
  TableRow<PatternScript> pattern;  // nullptr: the AI makes no decisions
  static inline engine::Ref<StageResourceManager> resourcemanager;

  // ---- What the unit is: set once, when it is placed

  TEAM team = BLUE;
  bool isBlueSummon = false;
  bool isRedSummon = false;
  GameObject summonOwner;
  bool isSuperMonsterPart = false;  // parts never decide
  void SetTeam(bool isBlue) { team = isBlue ? BLUE : RED; }
  void SetSummon(const GameObject& owner);  // `owner` has summoned the unit; its team must be set already
  bool IsBlueTeam() const { return team == BLUE; }
  bool IsRedTeam() const { return team == RED; }

  // ---- Starting, pausing and ending

  bool isPause = true;
  bool isAIStart = false;
  bool isChainAttackDirection = false;  // the unit takes part in the cut-scene of a chain attack
  bool isStart() const { return isAIStart; }
  bool isEnd() const { return isEnd_; }
  bool IsInitORCome() const;  // whether the unit is still entering
  void startAI();             // after the first time it only resumes
  void setHeroEnd();          // stops the unit for the rest of the battle
  void initUnitState();
  void reset();
  void resetAI();

  // These act on all units, or on all of one side.
  static void startAllAI();
  static void startAllAINextEvent();
  static void MoveMobs();  // the monsters of the wave enter
  static void startHeroAI();
  static void pauseHeroAI();
  static void resumeHeroAI();
  static void pauseAllAI();
  static void resumeAllAI();
  static void setHeroIdle();

  // ---- Targets: changed only by these operations; `nextTarget` also by the extension

  GameObject target;
  GameObject nextTarget;  // becomes the target at the next decision
  GameObject interactionTarget;
  bool isInteractionMode = false;
  void setTarget(const GameObject& g);
  void findTarget() { findTarget(targetRule()); }  // does nothing during an attack or a skill
  void findTarget(PatternScript::TARGET rule);
  void retargeting() { TargetSetting(targetRule()); }
  void retargetInDamage(const GameObject& attacker);
  void CheckDontTarget();  // drops targets that are now hidden from the unit
  void RemoveTarget() { target = nextTarget = nullptr; }
  void setTargetSkillEnd();  // turns to a target that takes precedence, or else to `nextTarget`
  bool isProvoked() const;
  void SetInteractionMode(const GameObject& interaction, bool isOn);
  engine::Ref<StageAnimationHandler> GetTargetAnimationHandler() const;
  static bool IsMostFarTargetSkill(const HeroSkill& skill);
  GameObject GetMostFarTarget() const;

  // ---- Attacks and skills. `targets` must be empty when these are called.

  // A burst of attacks is running, or begins once the target is within reach. Set by the extension.
  bool isChanceNormalAtk = false;
  float commonAttack(int skillIndex);  // returns its duration in seconds
  void getDamageTarget(Units& targets) const;
  void getSkillTarget(const HeroSkill& skill, Units& targets, bool isInclueHide) const;
  void getExplosionTarget(Units& targets) const;
  void setSkillEnd(bool isFix);
  void playMiss();
  bool AddEvadeCount();

  // ---- Walking. A moving speed is the speed at which the walking clip plays. At 1 the unit covers
  // `unit->hero_move_range_value` units of the world per second.

  engine::Ref<engine::NavAgent> navAgnt;
  engine::Ref<engine::NavObstacle> navObstacle;
  void CreateNavMesh();
  void ScalingNavMesh();
  void startMoveToTarget();
  void stopMoveToTarget();
  void stopMoveToTargetPhycis();  // also switches the agent off, so that physics moves the unit
  void Warp(engine::Vec3 position);
  float getMovingSpeed() const;
  // Returns how far the unit can move in this direction before it meets a wall, at most `distance`.
  float checkCollision(engine::Vec3 direction, float distance) const;

  // Walks straight ahead into a new section at `speed`, the party's, in units of the world per second; at most
  // `maxDistance` far. The speed at which the unit then chases a target changes from the party's to its own within 1.5
  // seconds of the walk's start.
  engine::Sequence DirectMoveBeforeAttack(float speed, float maxDistance);
  void OffSectionMove() { isSectionMove = false; }
  void OffReduceSpeed() { isReduceSpeed = false; }
  bool isDirectMove = false;  // the unit is on this straight walk

  void commandMoveTarget(const commands::Walk& walk);
  void commandPlayTurn(const commands::Turn& turn);
  void commandManualMove(const commands::ManualMove& move);

  // ---- Entrance: set once, when the unit is placed, from the map's data

  int placeWave = 0;
  float Delay = 0;            // seconds after its wave begins
  bool isPreLoading = false;  // the unit is on the field before its wave begins
  bool isLineOut = false;     // the unit stays outside the fight, and walks off when the section is won
  bool isJump = false;
  bool isMobItem = false;
  void SetData(int wave, float delay, int startDis, bool preloading);
  void SetParabolicValue(float paraD, float paraH, float paraT);
  void SetFenceGroup() { isFenceGroup = true; }
  void SetSpecialMove() { IsSpecialMove = true; }
  void SetMobItem() { isMobItem = true; }

  bool isStartMobMove = false;  // the entrance has begun; a unit enters only once
  bool isAddMobsList = false;
  engine::Event<> OnStartAIEvent;  // raised when the entrance begins
  void startMobMove();
  void mobMoveStartSetting();
  void mobMoveEndSetting();
  void addMobsList();  // lets the unit be hit, and the player's units choose their targets again; works once
  void StartHP();
  void StartShadow();

  // ---- Its exit

  void setDeactiveDelay(float seconds);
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
  engine::Sequence PlayAutoSkill(float interval);
  bool canUpdateAI() const;
  void doPattern(const PatternScript& row);
  PatternScript::TARGET targetRule() const;
  void TargetSetting(PatternScript::TARGET rule);
  bool takeForcedTarget();
  bool mayWalk() const;
  void TurnNavMesh(bool isOn, bool isStop);
  float GetReduceSpeed(float speed, float t) const;
  void playMobMove();
  void StartAIEvent() const { OnStartAIEvent(); }
  void StartMobItem();
  void setDeactive();

  bool isEnd_ = false;
  bool isSectionMove = false;  // the straight walk into the new section may go on
  bool isReduceSpeed = false;
  float reduceSpeed = 0;  // replaces the moving speed while isReduceSpeed is set

  // Details of the entrance.
  int StartDistance = 0;
  bool isParabolic = false;
  float parabolicD = 0, parabolicH = 0, parabolicT = 0;  // distance, height, seconds
  bool isFenceGroup = false;
  bool IsSpecialMove = false;
};
