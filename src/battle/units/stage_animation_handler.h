// The actions of a unit in a battle: its state machine, and everything that the states, the AI, the buffs and the
// commands do to the unit. It does nothing per frame. The first three topics below are in stage_animation_handler.cpp,
// each other one has its own stage_animation_handler_*.cpp.
//
// A change that a replay must repeat takes two steps: one function decides, draws its random numbers and sends a
// command; the handler `command...` applies it, in play and in a replay alike, and is only called by the command bus.
//
// The fields can be read from everywhere, but only the unit itself may change them: this class and its states
// (actor_state*.h). Functions that only these states use stand at the end of each topic.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/buffs/buff_text_manager.h"
#include "battle/fx/skill_buffs.h"
#include "battle/units/actor_state.h"
#include "battle/units/battle_points.h"
#include "battle/units/fsm_handler.h"
#include "battle/units/hit_event.h"
#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "data/tables/unit.h"
#include "engine/motion/clip_player.h"

class ActorFxEvent;
class ActorStateCore;
class ConditionBuffManager;
class HeroBattleData;
class HeroData;
class HeroSkill;
class SoundHandler;
class StageAIHandler;
class StageBuffHandler;
class StageHeroManager;
class StageResourceManager;
class StageUnitScript;
class StageUnitStatus;
namespace BattleActor {
class Hero;
}
namespace commands {
struct Attack;
struct Cast;
struct Charge;
struct Death;
struct FadeOut;
struct Knock;
struct Placement;
struct Push;
struct Revival;
}  // namespace commands

class StageAnimationHandler : public FSMHandler<ActorState> {
  COMPONENT(StageAnimationHandler, engine::Component)
  using Actor = GameObject;                          // a unit
  using Animation = engine::Ref<engine::ClipState>;  // nullptr if the model has no such clip
  using PlayMode = engine::ClipPlayer::Stop;

  // ---- Start-up and links

  // Returns a unit's handler, faster than `get`; nullptr if the unit is gone or has none.
  static StageAnimationHandler* of(const Actor& unit);

  void onAdded() override { Init(); }
  void onEnabled() override;
  // Binds the clips and the links to the other components, also for the buff handler. The code that creates a unit
  // calls this once all components exist.
  void doStart();
  void resetActions();  // resets the unit: it stands, and all its actions and holds end
  using FSMHandler::SetState;
  void SetState(ActorState state);  // without parameters
  void setHeroNo(int no);           // also clears the battle points
  int getHeroNo() const { return heroNo; }
  // Connects the hero's actor, through which the battle screen follows its hit points and buffs.
  void SetActor(const engine::Ref<BattleActor::Hero>& actor);
  virtual bool IsSuperMonster() const { return false; }
  void AddActorState(std::unique_ptr<ActorStateCore> state);

  engine::SharedRef<HeroData> herodata;
  engine::SharedRef<const StageUnitScript> script;
  engine::Ref<StageUnitStatus> status;
  engine::Ref<StageBuffHandler> buffHandler;
  engine::Ref<ConditionBuffManager> conditionBuff;
  engine::Ref<StageAIHandler> aihandler;
  engine::Ref<HeroBattleData> battleData;
  engine::Ref<ActorFxEvent> actorFxEvent;
  engine::Ref<SoundHandler> soundHandler;
  engine::Ref<BattleActor::Hero> battleActor;
  engine::Ref<StageResourceManager> resourcemanager;
  engine::Ref<StageHeroManager> heromanager;
  int heroNo = -1;  // slot in the line-up; opponents have 5 to 9, units without a slot -1

  // ---- Clips

  bool CheckAnimationExist(std::string_view aniname) const;  // works before doStart, too

  engine::Ref<engine::ClipPlayer> anim;
  Animation aniIdle, aniSearch, aniMove, aniCome, aniCheer, aniFail, aniDamage, aniDown, aniDeath, aniChainReady;
  std::array<Animation, 8> aniSkills;  // by `StageUnitScript::SkillIndex`; the passive skill has none
  Animation aniSkillHard;
  std::vector<Animation> aniLeftTurn, aniRightTurn;  // in steps of 45 degrees, for super monsters that turn
  float damageLength = 0;                            // seconds for which the unit flinches

  // Only for this class and the unit's states (actor_state*.h).
  virtual void PlayAnimation(const Animation& clip, PlayMode mode);
  // Plays a clip, but nothing for a boss's part, and for a dead unit only its death. A fast walk is slowed down.
  void ChangeAnimation(const Animation& clip, PlayMode mode, float speed);
  void SetAnimationCullingType(engine::ClipPlayer::Culling type);
  void SetDefaultAnimationCullingType();
  void SetAnimationCullingTypeDelay();  // sets the default after a short delay
  void setSkill4State();                // resets the speed of the clips for waiting and flinching

  // ---- Body, speed and reach

  virtual void SetRotation(engine::Quat rotation);
  virtual float GetEulerY();
  virtual void SetCollider(bool flag);
  void SetVelocityZero();

  // A distance is in units per second; a speed is the factor, usually about 1, on the unit's basic distance.
  float getMovingDistance() const;
  float getMovingDistance(float speed) const;
  float getMovingSpeed(float dist) const;
  float getMoveAniTime() const;
  float getAttackDistance() const;                                        // range of the current skill
  float getAttackDistance(const HeroSkill* skill, int skillIndex) const;  // `skill` nullptr: range of the first attack

  // On the ground, from this unit's front to the other's collider.
  float GetDistance(const StageAnimationHandler& defender) const;
  engine::Vec3 GetDirectionVector(const Actor& defender) const;

  engine::Ref<engine::Body> rigid;
  engine::Ref<engine::Collider> heroCollider;
  float colliderXSize = 0, colliderZSize = 0;  // width and depth

  // Only for this class and the unit's states (actor_state*.h).
  void setColliderSize();
  void SetVelocity(engine::Vec3 velocity);         // a unit that can't walk stays where it is
  void land(engine::Vec3 from, engine::Vec3 way);  // ends a push or fall that a long frame may have carried too far

  // ---- Waiting, walking, entrance and cheer

  void playIdle() { SetState(ActorState::IDLE); }
  void playIdleBattle() { SetState(ActorState::IDLE_BATTLE); }
  void resetAI() { playIdle(); }
  void SetIdleStateInEvent();    // for a story; doesn't interrupt an entrance
  void playMove(float speed);    // does nothing while a debuff stops the unit
  void playDoMove(float speed);  // also while a debuff stops the unit
  // Play the entrance, stretched to `time` seconds (0: the clip's length). Return its seconds, 0 without the clip.
  float playCome(float time);
  float playComeScale(float time);  // hides the unit until the clip has set its pose
  void playComeLoop();
  float GetCheerTime() const;  // seconds, including the voice

  bool CanUpateAIInState() const;
  bool CheckPlayingAttackAndSkill() const;
  // Returns false while the unit is dead, being revived or escaping: no skill can begin then.
  bool checkCommonConditionInState() const;
  bool IsSectionMoveable() const;  // whether the unit is free to walk to the next section, or dead

  // ---- Stun, sleep, holds, fear and provocation

  void updateDebuff();        // sets the flags below from the buffs; stops or resumes the AI's walk
  bool isDebuffMove() const;  // whether a debuff stops the unit, or it stays outside the fight
  bool isDebuffAttack() const { return isSleep || isFear || isStun; }
  void PlayDebuffMove();  // called when a stun, a sleep or a hold begins
  void playFear(float time, const Actor& attacker);
  void playProvoke(float time, const Actor& attacker);
  void resetProvokeTarget();

  bool isStun = false, isSleep = false, isDontMove = false, isFear = false;
  int isCantMove = 0;   // number of summoned units that hold this one
  int attackCount = 0;  // attacks since the last escape
  Actor provokeTarget;

  // Only for this class and the unit's states (actor_state*.h).
  void updateDebuffAndFearRun();
  bool enableFearRun() const { return isCantMove <= 0 && !isDontMove && !isStun; }

  // ---- Attacks and skills, by `StageUnitScript::SkillIndex`. `isFix`: the fixed skill, otherwise the selected one.

  int GetRandomNormalIndex();
  // Return the seconds that the attack takes, after which the AI calls endAttack. The target may be nullptr.
  float playSKill0(const Actor& target) { return playNormalSkill(0, target); }
  float playSKill1(const Actor& target) { return playNormalSkill(1, target); }
  float playSKill2(const Actor& target) { return playNormalSkill(2, target); }
  float playNormalSkill(int index, const Actor& target);
  float playSKillHard(const Actor& target);
  void endAttack();

  bool isSkillOK(bool isFix) const;
  bool enableFixSkill() const;
  bool enableSelectSkill() const;
  // These don't check the battle points.
  void playActiveSKill(bool isFix);
  void playFixSKill() { playActiveSKill(true); }
  void playSelectSKill() { playActiveSKill(false); }
  void playChangeSkill(bool isFix);  // waits until the unit is no longer attacking
  // Joins a friend's skill, without spending battle points, against one of that skill's targets.
  void playJoinSkill(bool isFix, const Actor& caster, const Units& targets);
  Actor getJoinTarget() const { return joinTarget; }
  bool isLinkUnit(const Actor& caster, bool isFix) const;
  float PlayChainSkill(const CommandParameters& p);  // returns its seconds; 0 without the clip

  void PlayCommonSkill(int index, const commands::Attack& attack);  // for normal attacks: `index` is 0 to 2
  void commandPlaySkill0(const commands::Attack& attack) { PlayCommonSkill(0, attack); }
  void commandPlaySkill1(const commands::Attack& attack) { PlayCommonSkill(1, attack); }
  void commandPlaySkill2(const commands::Attack& attack) { PlayCommonSkill(2, attack); }
  void commandPlaySkill3(const commands::Cast& cast);
  void commandPlaySkill4(const commands::Cast& cast);
  void commandPlaySkillHard(const commands::Cast& cast);

  // The attack or skill that the unit is playing; 0, nullptr or nullopt if there is none.
  int GetCurrentSkillAnimationIndex() const { return playedSkillIndex().value_or(0); }
  const HeroSkill* GetCurrentSkill() const;
  std::optional<SkillBuffs> GetCurrentSkillBuff() const;
  bool IsFixSkillState() const { return GetNowState() == ActorState::SKILL_FIX; }
  bool IsSelectSkillState() const { return GetNowState() == ActorState::SKILL_SELECT; }
  bool CheckPlayingSkill() const { return CheckPlayingAttackAndSkill(); }
  bool IsPlayingSkill() const { return CheckPlayingAttackAndSkill(); }
  int GetSkillIndex(bool isFix) const;
  Animation GetSkillAnimation(bool isFix) const { return aniSkills[std::size_t(GetSkillIndex(isFix))]; }
  float GetAttackSpeed() const;  // speed factor for the clips of normal attacks

  // The two dimensions of a skill's area, including buffs. The functions by index leave buffs out for normal attacks.
  float GetSkillValue1(int index) const;
  float GetSkillValue2(int index) const;
  float GetSkillValue1(const HeroSkill& skill) const;
  float GetSkillValue2(const HeroSkill& skill) const;
  void shortenLoopSkill();  // ends a looping skill within one clip length
  virtual engine::Vec3 GetSkillDirection() { return object().forward(); }
  virtual Actor getSkillPart() { return object(); }  // the object from which a skill's area extends

  std::vector<int> enableNormalSkills;  // the normal attacks that have a clip
  bool isSkillOn = false;
  bool isPlayLoopSkill = false;
  bool isJoinSkill = false;
  // Whether the unit joins a friend that its own skill lists in LinkUnits. The skill's buffs then last twice as long.
  bool isLinkSkill = false;
  bool isChangeSkillWait = false;

  // Only for this class and the unit's states (actor_state*.h).
  void beginSkill() { isSkillOn = true; }
  void endSkill();
  void endJoinSkill() { isJoinSkill = isLinkSkill = false; }
  engine::Sequence loopSkill(Animation clip, float rounds);
  void finishLoopSkill(const Animation& clip);
  engine::Sequence PlaySkillSound(bool isLoop);  // `isLoop`: repeats while isSkillOn
  virtual void SetSkillRangeImage(int skillIndex);
  virtual void RemoveSkillRangeImage();

  // ---- Battle points: normal attacks charge the two active skills

  void ChangeMaxBattlePoint();
  void SetBattlePoint();              // updates the battle screen
  void SetBattlePointMax(int index);  // fills the points of skill 3 or 4
  void playCountMax();                // fills both, except for the skill being played
  void playCountReset();
  // A buff can fill the points of both skills for their first use. These add the points, and remove them after that use
  // or with the buff. Joining a friend's skill counts as the first use, too.
  void playGetCountFirstEnemy();
  void removeGetCountFirstEnemy(bool isFix);
  void removeGetCountFirstEnemy();
  void initBattlePoint(bool isFix);           // clears the points
  void addBattlePoint();                      // adds one to both, even beyond the maximum
  void addBattlePoint(int index, int value);  // for skill 3 or 4, up to its maximum
  void CheckBuffGetCountEnemy();              // enemies with a certain buff gain points when this unit uses a skill

  int battlePoint3() const { return fixPoints.now(); }
  int maxBattlePoint3() const { return fixPoints.max(); }
  int battlePoint4() const { return selectPoints.now(); }
  int maxBattlePoint4() const { return selectPoints.max(); }

  // ---- Buffs cast by the unit, and floating texts

  void addBuff();  // applies the buffs of the current skill
  void addBuffShowRoom(const Actor& target);
  void AddDropBuff(int buffId, const Units& targets);  // for an object that breaks
  void SetBuffText(BuffTextManager::TEXT_TYPE type, const std::string& text, bool isBigSize = false,
                   bool isNeedCheckKind = false, Unit::BUFF_KIND buffkind = {});
  void SetBuffText(Unit::BUFF_KIND buffkind);  // shows that a buff of this kind has warded something off

  // ---- Damage and healing: called on the unit that receives it

  // One hit of the attacker's current skill: `set...` calculates its damage, doDamageEvent deals it.
  HitEvent setDamage(const Actor& attacker) const;
  HitEvent setCollisionDamage(const Actor& attacker) const;  // the damage of the whole skill
  virtual void doDamageEvent(HitEvent hit, bool isMelee);
  void playDamageEvent(const Actor& attacker, int amount, bool isMelee) {
    doDamageEvent({.attacker = attacker, .damage = amount}, isMelee);
  }
  void doTimeLimitDamage(const Actor& attacker, float DamageRate, float delay);
  void doExplosionDamageEvent(const Actor& exploding);
  static void sendCommandDoDamageEvent(const Actor& target, const HitEvent& hit);  // ignored by immune or dead targets
  void commandDoDamageEvent(const HitEvent& hit);
  virtual void playDamage() { SetState(ActorState::DAMAGE); }  // only flinches
  virtual void playDamageDirection(const Actor& attacker);     // flash of the model
  virtual void doAttackerDamageEvent() {}  // called on the attacker at each DamageEvent, even if it hits nothing
  int getHitCount(int index) const;        // number of hits that share a skill's damage

  // Heals the unit. A curse turns this into damage, and so does a negative value.
  void playRegenHP(int value);
  void playRegenHPRate(float percent);             // percentage of the maximum
  void playHPDamageDrain(float rate, int amount);  // heals `rate` percent of `amount`, in three parts
  // Show floating numbers.
  Actor ShowDamageFont(const HitEvent& hit);
  Actor ShowRegenFont(int value);

  // The hits of a chain attack are collected, and take effect at its end.
  int GetChainAttackDamageByActor(const Actor& actor) const;
  void ShowChainAttackTotalDamage();

  static constexpr float KNOCK_DOWN_DAMAGE_VALUE = 1.5f;

  // ---- Death and revival

  virtual void checkDie(const Actor& killer);  // called at 0 hit points: the unit is revived or dies
  virtual void commandCheckDie(const commands::Death& death);
  void commandRevival(const commands::Revival& revival);
  void commandFadeoutMob(const commands::FadeOut&);
  virtual void destroyGameObject();  // hides a hero of a line-up, dissolves all others
  void playObjectDeath(const Actor& killer);
  void playSlowDeath();
  virtual void CheckGameEnd(bool isBlue);
  bool checkTeamDeath() const;
  void StartFenceDeath();                                      // starts the time after which the fence falls
  void PlayLowUnitDeath(const Actor& attacker, float chance);  // `chance` in percent; kills low units, frightens others

  bool isFence = false;

  // Only for this class and the unit's states (actor_state*.h).
  virtual void playCheckDie(const Actor& /*killer*/) {}  // additional steps for super monsters and their parts
  void setDeathEffect();                                 // last step of a death
  virtual void revivalGameObject();

  // ---- Knockback and knockdown

  bool IsPlayKnock() const { return isKnocked() || GetNowState() == ActorState::KNOCKBACK; }
  bool isKnocked() const { return isOneOf(GetNowState(), ActorState::KNOCKDOWN, ActorState::CHAINKNOCKDOWN); }
  // Roll whether the attacker's buffs add a knockback or knockdown to a hit.
  void doKnockBack(const Actor& enemy);
  void doKnockDown(const Actor& enemy);
  void SendKnockBack(const Actor& enemy, float dist);
  void SendKnockDown(const Actor& enemy, float dist);
  void SendKnockDown(engine::Vec3 center, float dist);
  void PlayLowUnitKnockDown(const Actor& enemy, float rate, float dist);
  virtual void commandPlayKnockBack(const commands::Knock& knock);
  virtual void commandPlayKnockDown(const commands::Knock& knock);
  float GetDownEventTime(std::string_view functionName) const;  // 0 if the clip "down" has no such event
  // Returns the time at which the unit, while it falls, is in the pose that the clip "down" shows now; 0 if it stands.
  // From there a unit that lies or gets up can fall again without standing up first.
  float timeInFall() const;
  void DownLoopFrameStart();  // called by the clip "down" when the unit lies; if it has died, it stays there
  OPERATIONS(DownLoopFrameStart)

  bool IsPlayKnockDownInChainSkillEnd = false;  // the chain attack shows its result: its target may fall again
  void endChainKnockDown() { IsPlayKnockDownInChainSkillEnd = true; }

  // ---- Charges, pushes and pulls; they run beside the state

  void chargeAttack(float dist);  // straight ahead; below 0: up to the target
  void chargeAttackFarEnemy();
  void chargeNoKnockBackAttack();  // up to the target, without harming units on the way
  void CollisionAttack();          // up to the target, hitting only units where it stops
  void pulling(const Actor& target);
  void pulling(const Units& targets);
  virtual void commandChargeAttack(const commands::Charge& charge);
  virtual void commandPlayPush(const commands::Push& push);
  void StopCharge();
  void StopPush();
  // Ends a running charge. A running push goes on, but no longer holds up the AI.
  void forgetCharge() { isCharging = isPushing = false; }

  static constexpr float chargeSpeed = 42;  // units a second
  bool isCharging = false, isPushing = false;

  // ---- Teleport, summons and size

  void teleport(float dist);
  virtual void commandSetLocalPosition(const commands::Placement& placement);
  // With `posType` TARGET each summoned unit is placed on this one, and holds it until releaseSummonHolds.
  Units playSummon(int id, int count, Unit::BUFF_POSITION posType, const Actor& attacker);
  void releaseSummonHolds(int count);
  void bodyChange();  // changes to the size that the buffs give

 protected:
  virtual void init();  // the last step of doStart

 private:
  void Init();
  void bindClips();
  void SetStateAndAnimation();
  void setHitCount();
  engine::Sequence coDoTimeLimitDamage(Actor attacker, float DamageRate, float delay);
  engine::Sequence playBodyChange(float beforeSize, float afterSize);
  bool IsSecetionMoveableInState() const;
  bool CheckStartEscape() const;  // whether a ranged unit should back away now
  std::optional<int> playedSkillIndex() const;
  Animation GetCurrentSkillAnimation() const;
  bool isEventHaveBuff() const;  // whether the current skill's projectiles carry its buffs
  void addAttackCount();
  engine::Sequence changeSkill(bool isFix);

  bool debuffMove = false;  // as of the last updateDebuff
  bool endLoopSkill = false;
  float ownSize = 1;           // size without buffs
  int beforeNormalIndex = -1;  // in enableNormalSkills, for units that use their attacks in turn
  Actor joinTarget;
  BattlePoints fixPoints, selectPoints;  // of skill 3, and of 4 or 5
  std::array<int, 8> skillHitCountList{};
  std::vector<HitEvent> chainAttackParams;
  Units collisionList;  // units that the current charge has hit
  engine::SequenceHandle coFenceDeath, coChargeAttack, coPush, coBodyChange;
};
