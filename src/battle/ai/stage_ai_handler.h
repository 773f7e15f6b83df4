// What a unit is up to: its side, its target, its way over the floor and its entrance. Each frame in which the unit is
// free to act it lets its extension choose between a skill, an attack and a walk.
//
// Everybody may read its fields. Who changes those that aren't Shown stands above their group.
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

  // What only this class changes.
  template <class T>
  class Shown {
    friend StageAIHandler;
    Shown(T first) : value(first) {}
    T value;

   public:
    operator T() const { return value; }
  };

  // The handler of a unit without a search, and through its links the unit's other components. Null when the unit is
  // gone or has none.
  static StageAIHandler* of(const GameObject& go);

  // ---- Links: bound by findSiblings and the start-up alone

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

  // ---- What it is: told once by whoever places it

  Shown<TEAM> team = BLUE;
  Shown<bool> isBlueSummon = false;
  Shown<bool> isRedSummon = false;
  GameObject summonOwner;
  Shown<bool> isSuperMonsterPart = false;  // parts never decide
  void SetTeam(bool isBlue) { team = isBlue ? BLUE : RED; }
  void SetSummon(const GameObject& owner);  // on the side that it has
  void SetSuperMonsterPart() { isSuperMonsterPart = true; }
  bool IsBlueTeam() const { return team == BLUE; }
  bool IsRedTeam() const { return team == RED; }

  // ---- Whether it acts

  Shown<bool> isPause = true;
  Shown<bool> isAIStart = false;
  Shown<bool> isChainAttackDirection = false;  // it stands in the cut-scene of a chain attack
  bool isStart() const { return isAIStart; }
  bool isEnd() const { return isEnd_; }
  bool IsInitORCome() const;                        // still entering
  void startAI();                                   // a second time it only goes on
  void setStarted(bool isOn) { isAIStart = isOn; }  // without all that comes with a first start
  void setPaused(bool isOn) { isPause = isOn; }
  void setInCutScene(bool isOn) { isChainAttackDirection = isOn; }
  void setHeroEnd();  // for good
  void initUnitState();
  void reset();
  void resetAI();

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

  // ---- Whom it attacks: changed by these operations, and `nextTarget` by its extension, too

  GameObject target;
  GameObject nextTarget;  // takes over with the next decision
  GameObject interactionTarget;
  Shown<bool> isInteractionMode = false;
  void setTarget(const GameObject& g);
  void setChainTarget(const GameObject& g) { target = g; }  // for a chain skill, which begins no new attack on it
  void findTarget() { findTarget(targetRule()); }           // not in the middle of an attack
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

  // ---- Attacks and skills. The lists must come empty.

  bool isChanceNormalAtk = false;      // its extension's: a burst of attacks is due once the target is within reach
  float commonAttack(int skillIndex);  // its seconds
  void getDamageTarget(Units& targets) const;
  void getSkillTarget(const HeroSkill& skill, Units& targets, bool isInclueHide) const;
  void getExplosionTarget(Units& targets) const;
  void setSkillEnd(bool isFix);
  void playMiss();
  bool AddEvadeCount();

  // ---- Walking. A moving speed times the row's `hero_move_range_value` gives units of the world per second.

  engine::Ref<engine::NavAgent> navAgnt;
  engine::Ref<engine::NavObstacle> navObstacle;
  void CreateNavMesh();
  void ScalingNavMesh();
  void startMoveToTarget();
  void stopMoveToTarget();
  void stopMoveToTargetPhycis();  // and leaves the unit to physics: the agent is off
  void Warp(engine::Vec3 position);
  float getMovingSpeed() const;
  // How much of that distance lies before the wall.
  float checkCollision(engine::Vec3 direction, float distance) const;

  // Straight on into a new section, at first at the pace of the party; both in units of the world.
  engine::Sequence DirectMoveBeforeAttack(float speed, float maxDistance);
  void OffSectionMove() { isSectionMove = false; }
  void OffReduceSpeed() { isReduceSpeed = false; }
  Shown<bool> isDirectMove = false;  // it does that now

  void commandMoveTarget(const commands::Walk& walk);
  void commandPlayTurn(const commands::Turn& turn);
  void commandManualMove(const commands::ManualMove& move);

  // ---- Its entrance: told once by whoever places it, as the map has it

  Shown<int> placeWave = 0;
  Shown<float> Delay = 0;            // seconds after its wave begins
  Shown<bool> isPreLoading = false;  // it stands there ahead of its wave
  Shown<bool> isLineOut = false;     // it stays outside the fight, and walks off in the end
  Shown<bool> isJump = false;
  Shown<bool> isMobItem = false;
  void SetData(int wave, float delay, int startDis, bool preloading);
  void SetLineOut(bool isOn) { isLineOut = isOn; }
  void SetJump() { isJump = true; }
  void SetParabolicValue(float paraD, float paraH, float paraT);
  void SetFenceGroup() { isFenceGroup = true; }
  void SetSpecialMove() { IsSpecialMove = true; }
  void SetMobItem() { isMobItem = true; }

  bool isStartMobMove = false;  // a unit enters once
  bool isAddMobsList = false;
  engine::Event<> OnStartAIEvent;  // its entrance begins
  void startMobMove();
  void mobMoveStartSetting();
  void mobMoveEndSetting();
  void addMobsList();  // from now on it is a target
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
  bool isSectionMove = false;  // it may go on walking into the new section
  bool isReduceSpeed = false;
  float reduceSpeed = 0;  // takes the place of its moving speed

  // How it enters.
  int StartDistance = 0;
  bool isParabolic = false;
  float parabolicD = 0, parabolicH = 0, parabolicT = 0;  // distance, height, seconds
  bool isFenceGroup = false;
  bool IsSpecialMove = false;
};
