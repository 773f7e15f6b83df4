// How a unit of a battle acts: its state machine, with all that the states, the AI, the buffs and the commands do to
// it. It has no work of its own in a frame. Each topic below has its own stage_animation_handler_*.cpp.
//
// Whatever changes the battle goes in two steps: one operation decides, draws its random numbers and sends a command;
// the handler `command...` applies it, in play and in a replay alike, and is called by the command bus alone.
//
// Everybody may read its fields, and nobody but the unit itself changes them: this class and its states
// (actor_state*.h). What a topic has for these states alone stands at its end.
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
  using Animation = engine::Ref<engine::ClipState>;  // none when the model has no such clip
  using PlayMode = engine::ClipPlayer::Stop;

  // ---- Start-up and links

  // That of a unit, without a search. Null when the unit is gone or has none.
  static StageAnimationHandler* of(const Actor& unit);

  void onAdded() override { Init(); }
  void onEnabled() override;
  // Binds clips and links, and those of its buffs. Whoever makes a unit does this once all its components are there,
  // and hands it out complete.
  void doStart();
  void beginAnew();  // it stands, and whatever it was doing or held it is forgotten
  using FSMHandler::SetState;
  void SetState(ActorState state);  // without parameters
  void setHeroNo(int no);           // and empties the battle points
  int getHeroNo() const { return heroNo; }
  // The battle screen's side of a hero hears of its hit points and buffs from now on.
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
  int heroNo = -1;  // its slot in the line-up

  // ---- Clips

  bool CheckAnimationExist(std::string_view aniname) const;  // also before start-up

  engine::Ref<engine::ClipPlayer> anim;
  Animation aniIdle, aniSearch, aniMove, aniCome, aniCheer, aniFail, aniDamage, aniDown, aniDeath, aniChainReady;
  std::array<Animation, 8> aniSkills;  // by skill index; the passive skill, 6, has none
  Animation aniSkillHard;
  std::vector<Animation> aniLeftTurn, aniRightTurn;  // by 45 degrees, for a super monster that turns
  float damageLength = 0;                            // seconds that it flinches

  // For its states.
  virtual void PlayAnimation(const Animation& clip, PlayMode mode);
  // A boss's part plays nothing, the dead only their death, and a fast walk is damped.
  void ChangeAnimation(const Animation& clip, PlayMode mode, float speed);
  void SetAnimationCullingType(engine::ClipPlayer::Culling type);
  void SetDefaultAnimationCullingType();
  void SetAnimationCullingTypeDelay();  // the default, in a moment
  void setSkill4State();                // what sped up its waiting and its flinching is over

  // ---- Body, speed and reach

  virtual void SetRotation(engine::Quat rotation);
  virtual float GetEulerY();
  virtual void SetCollider(bool flag);
  void SetVelocityZero();

  // A distance is what it covers in a second, a speed the factor around 1 that gives it.
  float getMovingDistance() const;
  float getMovingDistance(float speed) const;
  float getMovingSpeed(float dist) const;
  float getMoveAniTime() const;
  float getAttackDistance() const;                                        // of the skill that it plays
  float getAttackDistance(const HeroSkill* skill, int skillIndex) const;  // none: of its first attack

  // On the ground, from its own front to the other's collider.
  float GetDistance(const StageAnimationHandler& defender) const;
  engine::Vec3 GetDirectionVector(const Actor& defender) const;

  engine::Ref<engine::Body> rigid;
  engine::Ref<engine::Collider> heroCollider;
  float colliderXSize = 0, colliderZSize = 0;  // its width and depth

  // For its states.
  void setColliderSize();
  void SetVelocity(engine::Vec3 velocity);         // a unit that can't walk stays where it is
  void land(engine::Vec3 from, engine::Vec3 way);  // ends a flight, which a long frame may have carried too far

  // ---- Waiting, walking, entrance and cheer

  void playIdle() { SetState(ActorState::IDLE); }
  void playIdleBattle() { SetState(ActorState::IDLE_BATTLE); }
  void resetAI() { playIdle(); }
  void SetIdleStateInEvent();    // for a story; an entrance goes on
  void playMove(float speed);    // unless it is held
  void playDoMove(float speed);  // even then
  // The entrance, stretched over `time` (0: as long as its clip). They give its seconds, 0 without the clip.
  float playCome(float time);
  float playComeScale(float time);  // unseen until the clip has taken over its pose
  void playComeLoop();
  float GetCheerTime() const;  // with its voice

  bool CanUpateAIInState() const;
  bool CheckPlayingAttackAndSkill() const;
  bool checkCommonConditionInState() const;  // a skill may begin
  bool IsSectionMoveable() const;            // it can leave what it is doing for the next section, or is dead

  // ---- Stun, sleep, holds, fear and provocation

  void updateDebuff();        // the flags below from its buffs; halts or frees the AI's walk
  bool isDebuffMove() const;  // held, or out of the line
  bool isDebuffAttack() const { return isSleep || isFear || isStun; }
  void PlayDebuffMove();  // a stun, a sleep or a hold begins
  void playFear(float time, const Actor& attacker);
  void playProvoke(float time, const Actor& attacker);
  void resetProvokeTarget();

  bool isStun = false, isSleep = false, isDontMove = false, isFear = false;
  int isCantMove = 0;   // how many summons pin it
  int attackCount = 0;  // since its last escape
  Actor provokeTarget;

  // For its states.
  void updateDebuffAndFearRun();
  bool enableFearRun() const { return isCantMove <= 0 && !isDontMove && !isStun; }

  // ---- Attacks and skills. By index: 0 to 2 normal attacks, 3 the fixed skill, 4 or 5 the selected one, 7 the chain
  // skill. `isFix` tells the fixed skill from the selected one.

  int GetRandomNormalIndex();
  // They give the seconds that the attack takes; the AI calls endAttack after them. The target may be none.
  float playSKill0(const Actor& target) { return playNormalSkill(0, target); }
  float playSKill1(const Actor& target) { return playNormalSkill(1, target); }
  float playSKill2(const Actor& target) { return playNormalSkill(2, target); }
  float playNormalSkill(int index, const Actor& target);
  float playSKillHard(const Actor& target);
  void endAttack();

  bool isSkillOK(bool isFix) const;
  bool enableFixSkill() const;
  bool enableSelectSkill() const;
  // These ask for no battle points.
  void playActiveSKill(bool isFix);
  void playFixSKill() { playActiveSKill(true); }
  void playSelectSKill() { playActiveSKill(false); }
  void playChangeSkill(bool isFix);  // as soon as it is no longer attacking
  // Joins in a friend's skill, for free, against one of its targets.
  void playJoinSkill(bool isFix, const Actor& caster, const Units& targets);
  Actor getJoinTarget() const { return joinTarget; }
  bool isLinkUnit(const Actor& caster, bool isFix) const;
  float PlayChainSkill(const CommandParameters& p);  // its seconds; 0 without the clip

  void PlayCommonSkill(int index, const commands::Attack& attack);  // a normal attack; there is no other
  void commandPlaySkill0(const commands::Attack& attack) { PlayCommonSkill(0, attack); }
  void commandPlaySkill1(const commands::Attack& attack) { PlayCommonSkill(1, attack); }
  void commandPlaySkill2(const commands::Attack& attack) { PlayCommonSkill(2, attack); }
  void commandPlaySkill3(const commands::Cast& cast);
  void commandPlaySkill4(const commands::Cast& cast);
  void commandPlaySkillHard(const commands::Cast& cast);

  // What it is playing: 0 or none outside a skill.
  int GetCurrentSkillAnimationIndex() const { return playedSkillIndex().value_or(0); }
  const HeroSkill* GetCurrentSkill() const;
  std::optional<SkillBuffs> GetCurrentSkillBuff() const;
  bool IsFixSkillState() const { return GetNowState() == ActorState::SKILL_FIX; }
  bool IsSelectSkillState() const { return GetNowState() == ActorState::SKILL_SELECT; }
  bool CheckPlayingSkill() const { return CheckPlayingAttackAndSkill(); }
  bool IsPlayingSkill() const { return CheckPlayingAttackAndSkill(); }
  int GetSkillIndex(bool isFix) const;
  Animation GetSkillAnimation(bool isFix) const { return aniSkills[std::size_t(GetSkillIndex(isFix))]; }
  float GetAttackSpeed() const;  // of its normal attacks, as a factor on their clips

  // The two measures of a skill's shape, with the buffs that widen it. By index, normal attacks have none.
  float GetSkillValue1(int index) const;
  float GetSkillValue2(int index) const;
  float GetSkillValue1(const HeroSkill& skill) const;
  float GetSkillValue2(const HeroSkill& skill) const;
  void shortenLoopSkill();  // a loop, to the end of its present round
  virtual engine::Vec3 GetSkillDirection() { return object().forward(); }
  virtual Actor getSkillPart() { return object(); }  // where a skill's area begins

  std::vector<int> enableNormalSkills;  // the normal attacks that have a clip
  bool isSkillOn = false;
  bool isPlayLoopSkill = false;
  bool isJoinSkill = false;
  bool isLinkSkill = false;  // the friend that it joins is one of the skill's own: its buffs last twice as long
  bool isChangeSkillWait = false;

  // For its states.
  void beginSkill() { isSkillOn = true; }
  void endSkill();
  void endJoinSkill() { isJoinSkill = isLinkSkill = false; }
  engine::Sequence loopSkill(Animation clip, float rounds);
  void finishLoopSkill(const Animation& clip);
  engine::Sequence PlaySkillSound(bool isLoop);  // a loop goes on while isSkillOn
  virtual void SetSkillRangeImage(int skillIndex);
  virtual void RemoveSkillRangeImage();

  // ---- Battle points: normal attacks charge the two active skills

  void ChangeMaxBattlePoint();
  void SetBattlePoint();              // tells the battle screen
  void SetBattlePointMax(int index);  // fills skill 3 or 4
  void playCountMax();                // but for the skill that it is playing
  void playCountReset();
  // Full for their first use, even if that is a join skill.
  void playGetCountFirstEnemy();
  void removeGetCountFirstEnemy(bool isFix);
  void removeGetCountFirstEnemy();
  void initBattlePoint(bool isFix);           // empties it
  void addBattlePoint();                      // one for both, also beyond their maxima
  void addBattlePoint(int index, int value);  // for skill 3 or 4, and no further than its maximum
  void CheckBuffGetCountEnemy();              // its enemies may gain by a skill of this one

  int battlePoint3() const { return fixPoints.now(); }
  int maxBattlePoint3() const { return fixPoints.max(); }
  int battlePoint4() const { return selectPoints.now(); }
  int maxBattlePoint4() const { return selectPoints.max(); }

  // ---- The buffs that it casts, and their words

  void addBuff();  // of the skill that it plays
  void addBuffShowRoom(const Actor& target);
  void AddDropBuff(int buffId, const Units& targets);  // of an object that breaks
  void SetBuffText(BuffTextManager::TEXT_TYPE type, const std::string& text, bool isBigSize = false,
                   bool isNeedCheckKind = false, Unit::BUFF_KIND buffkind = Unit::BUFF_KIND::NONE);
  void SetBuffText(Unit::BUFF_KIND buffkind);  // that this kind has warded something off

  // ---- Damage and healing: all on the unit that takes it

  // One hit of the attacker's present skill: `set...` rolls its damage, doDamageEvent deals it.
  HitEvent setDamage(const Actor& attacker) const;
  HitEvent setCollisionDamage(const Actor& attacker) const;  // the skill's whole damage
  virtual void doDamageEvent(HitEvent hit, bool isMelee);
  void playDamageEvent(const Actor& attacker, int amount, bool isMelee) {
    doDamageEvent({.attacker = attacker, .damage = amount}, isMelee);
  }
  void doTimeLimitDamage(const Actor& attacker, float DamageRate, float delay);
  void doExplosionDamageEvent(const Actor& exploding);
  static void sendCommandDoDamageEvent(const Actor& target, const HitEvent& hit);  // unless it is immune or dead
  void commandDoDamageEvent(const HitEvent& hit);
  virtual void playDamage() { SetState(ActorState::DAMAGE); }  // the flinch alone
  virtual void playDamageDirection(const Actor& attacker);     // the flash
  virtual void doAttackerDamageEvent() {}                      // on the attacker, as its blow lands
  int getHitCount(int index) const;                            // among which a skill's damage is shared

  // A curse turns it into damage, and so does a value below 0.
  void playRegenHP(int value);
  void playRegenHPRate(float percent);             // of its maximum
  void playHPDamageDrain(float rate, int amount);  // heals `rate` percent of it, in three parts
  // The floating numbers.
  Actor ShowDamageFont(const HitEvent& hit);
  Actor ShowRegenFont(int value);

  // The hits of a chain attack are held back until its end.
  int GetChainAttackDamageByActor(const Actor& actor) const;
  void ShowChainAttackTotalDamage();

  static constexpr float KNOCK_DOWN_DAMAGE_VALUE = 1.5f;

  // ---- Death and revival

  virtual void checkDie(const Actor& killer);  // at 0 hit points: it rises again or dies
  virtual void commandCheckDie(const commands::Death& death);
  void commandRevival(const commands::Revival& revival);
  void commandFadeoutMob(const commands::FadeOut&);
  virtual void destroyGameObject();  // hides a hero of a line-up, dissolves all others
  void playObjectDeath(const Actor& killer);
  void playSlowDeath();
  virtual void CheckGameEnd(bool isBlue);
  bool checkTeamDeath() const;
  void StartFenceDeath();                                      // its time begins to run out
  void PlayLowUnitDeath(const Actor& attacker, float chance);  // in percent: despair kills a low unit, scares others

  bool isFence = false;

  // For its states.
  virtual void playCheckDie(const Actor& /*killer*/) {}  // what a super monster or its part adds to its death
  void setDeathEffect();                                 // the end of a death
  virtual void revivalGameObject();

  // ---- Knockback and knockdown

  bool IsPlayKnock() const { return isKnocked() || GetNowState() == ActorState::KNOCKBACK; }
  bool isKnocked() const { return isOneOf(GetNowState(), ActorState::KNOCKDOWN, ActorState::CHAINKNOCKDOWN); }
  // What the attacker's buffs may add to a hit.
  void doKnockBack(const Actor& enemy);
  void doKnockDown(const Actor& enemy);
  void SendKnockBack(const Actor& enemy, float dist);
  void SendKnockDown(const Actor& enemy, float dist);
  void SendKnockDown(engine::Vec3 center, float dist);
  void PlayLowUnitKnockDown(const Actor& enemy, float rate, float dist);
  virtual void commandPlayKnockBack(const commands::Knock& knock);
  virtual void commandPlayKnockDown(const commands::Knock& knock);
  float GetDownEventTime(std::string_view functionName) const;  // 0 without such a mark in the clip

  bool IsPlayKnockDownInChainSkillEnd = false;  // the chain attack shows its result: its target may get up
  void endChainKnockDown() { IsPlayKnockDownInChainSkillEnd = true; }

  // ---- Charges, pushes and pulls; they run beside the state

  void chargeAttack(float dist);  // straight ahead; below 0: up to its target
  void chargeAttackFarEnemy();
  void chargeNoKnockBackAttack();  // up to its target, harming nobody on the way
  void CollisionAttack();          // the same, ramming those where it stops
  void pulling(const Actor& target);
  void pulling(const Units& targets);
  virtual void commandChargeAttack(const commands::Charge& charge);
  virtual void commandPlayPush(const commands::Push& push);
  void StopCharge();
  void StopPush();
  void forgetCharge() { isCharging = isPushing = false; }  // or push: one that still runs holds up nothing more

  static constexpr float chargeSpeed = 42;  // units a second
  bool isCharging = false, isPushing = false;

  // ---- Teleport, summons and size

  void teleport(float dist);
  virtual void commandSetLocalPosition(const commands::Placement& placement);
  // Each summon placed on the unit itself (TARGET) pins it, until that hold is given back.
  Units playSummon(int id, int count, Unit::BUFF_POSITION posType, const Actor& attacker);
  void releaseSummonHolds(int count);
  void bodyChange();  // to the size that its buffs give it

 protected:
  virtual void init();  // the last step of the start-up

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
  bool isEventHaveBuff() const;  // the projectiles of the skill that it plays carry its buffs
  void addAttackCount();
  engine::Sequence changeSkill(bool isFix);

  bool debuffMove = false;  // as of the last updateDebuff
  bool endLoopSkill = false;
  float ownSize = 1;           // without buffs
  int beforeNormalIndex = -1;  // in enableNormalSkills, for a unit that takes them in turn
  Actor joinTarget;
  BattlePoints fixPoints, selectPoints;  // of skill 3, and of 4 or 5
  std::array<int, 8> skillHitCountList{};
  std::vector<HitEvent> chainAttackParams;
  Units collisionList;  // whom its charge has met
  engine::SequenceHandle coFenceDeath, coChargeAttack, coPush, coBodyChange;
};
