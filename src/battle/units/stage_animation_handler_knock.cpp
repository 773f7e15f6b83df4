// Hit reactions, knockbacks and knockdowns.
#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/commands/movement_commands.h"
#include "battle/fx/game_time_manager.h"
#include "battle/loading/stage_resource_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/sound/sound_handler.h"
#include "battle/units/actor_states.h"
#include "battle/units/config.h"
#include "battle/units/ground.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/buff_kind.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/random.h"
#include "engine/scene/clock.h"

using namespace engine;
using enum Unit::BUFF_KIND;
using Actor = StageAnimationHandler::Actor;
using PlayMode = StageAnimationHandler::PlayMode;

namespace {

constexpr float usualKnockback = 3.5f;  // units
constexpr float knockbackTime = 0.25f;  // seconds for usualKnockback
constexpr float leastKnockbackTime = 0.1f;
constexpr float staggerTime = 1.f / 6;

// A unit that is knocked down slides fast for most of the way, then at half the speed.
constexpr float fallSpeed = 16;  // units a second
constexpr float fastShare = 0.8f;
constexpr float leastFall = 0.1f;  // seconds; a wall can end the slide earlier

// Durations in seconds.
constexpr float fallWithoutClip = 0.6f;
constexpr float lyingWithoutClip = 1.4f;
constexpr float leastLying = 0.5f;

// In the clip "down", the unit falls until the first event, lies between the two, and gets up after the second.
struct DownClip {
  explicit DownClip(const StageAnimationHandler& unit)
      : player(unit.anim),
        clip(unit.aniDown),
        loopStart(unit.GetDownEventTime("DownLoopFrameStart")),
        loopEnd(unit.GetDownEventTime("DownLoopFrameEnd")) {}

  bool loops() const { return loopEnd > 0; }
  float fallTime() const { return clip ? loopStart : fallWithoutClip; }
  float loopTime() const { return loopEnd - loopStart; }
  float restTime() const { return clip ? clip->length() - (loops() ? loopEnd : loopStart) : lyingWithoutClip; }

  void setSpeed(float speed) const {
    if (clip) clip->speed = speed;
  }
  // Sets the speed so that the unit lies on the ground in so many seconds.
  void fallIn(float time) const {
    if (clip) clip->speed = (loopStart - clip->time) / std::max(time, leastFall);
  }
  // Also restarts the loop if the clip has ended, after a very long frame.
  void keepLying() const {
    if (clip->enabled && clip->time <= loopEnd) return;
    player->resume(*clip, loopStart);
  }

  Ref<ClipPlayer> player;
  StageAnimationHandler::Animation clip;
  float loopStart, loopEnd;
};

void startFalling(StageAnimationHandler& unit, float speed) {
  const float begin = unit.timeInFall();
  unit.ChangeAnimation(unit.aniDown ? unit.aniDown : unit.aniIdle, PlayMode::All, speed);
  if (unit.aniDown) unit.aniDown->time = begin;
}

float lyingTime(const StageAnimationHandler& unit, const DownClip& down) {
  return down.loopTime() + unit.buffHandler->getBuffValue(BUFF_KNOCK_DOWN_TIME);
}

// Rolls the chance of the enemy's buff. A rate of 30 succeeds on the rolls 0 to 30.
bool rolls(const Actor& enemy, Unit::BUFF_KIND kind) {
  const StageAIHandler* ai = StageAIHandler::of(enemy);
  const float rate = ai && ai->buffHandler ? ai->buffHandler->getBuffValue(kind) : 0;
  return rate > 0 && float(randomInt(0, 100)) <= rate;
}

// `push`: the distance for `knockbackTime`.
void startSliding(StageAnimationHandler& unit, Vec3 push) {
  unit.aihandler->stopMoveToTarget();
  if (!unit.IsSuperMonster()) unit.SetVelocity(push / knockbackTime);
}

// Slides the unit like any other push: only another push, a charge, a knockdown or death stops it early.
Sequence PlayKnockback(StageAnimationHandler& unit, Vec3 push, float time) {
  const Vec3 from = unit.object().position();
  unit.isPushing = true;
  startSliding(unit, push);
  co_await seconds(time);
  unit.land(from, push * (time / knockbackTime));
  unit.isPushing = false;
  unit.updateDebuff();
  if (!unit.isDebuffMove()) unit.aihandler->startMoveToTarget();
}

Sequence slideDown(StageAnimationHandler& unit, DownClip down, Vec3 direction, float dist) {
  const float fast = dist * fastShare / fallSpeed;
  const float slow = dist * (1 - fastShare) / (fallSpeed / 2);
  const Vec3 from = unit.object().position();
  down.fallIn(fast + slow);
  unit.SetVelocity(direction * fallSpeed);
  co_await seconds(fast);
  unit.SetVelocity(direction * (fallSpeed / 2));
  co_await seconds(slow);
  unit.land(from, direction * dist);
}

void setOpenToChainAttack(const StageAnimationHandler& unit, bool isOpen) {
  const Ref<ChainAttackManager> chains = unit.resourcemanager ? unit.resourcemanager->chainAttackManager : nullptr;
  if (!chains) return;
  const bool byBlue = !unit.aihandler->IsBlueTeam();
  if (isOpen)
    chains->AddChainAttackTarget(byBlue, unit.status);
  else
    chains->RemoveChainAttackTarget(byBlue, unit.status);
}

}  // namespace

void StageAnimationHandler::doKnockBack(const Actor& enemy) {
  if (!isKnocked() && rolls(enemy, BUFF_RATE_KNOCK_BACK)) buffHandler->addActiveBuff(Config::BUFF_ID_KNOCK_BACK, enemy);
}

void StageAnimationHandler::doKnockDown(const Actor& enemy) {
  if (rolls(enemy, BUFF_RATE_KNOCK_DOWN))
    SendKnockDown(enemy, 0);  // without a slide, and ignoring all resistance
  else if (Unit::isLowUnit(script->kind) && rolls(enemy, BUFF_RATE_LOW_UNIT_KNOCK_DOWN))
    buffHandler->addActiveBuff(Config::BUFF_ID_LOW_UNIT_KNOCK_DOWN, enemy);
}

void StageAnimationHandler::PlayLowUnitKnockDown(const Actor& enemy, float rate, float dist) {
  if (rate > float(randomInt(0, 100)) && Unit::isLowUnit(script->kind)) SendKnockDown(enemy, dist);
}

void StageAnimationHandler::SendKnockBack(const Actor& enemy, float dist) {
  if (enemy)
    Command::send(object(), Command::commandPlayKnockBack,
                  commands::Knock{
                      .attacker = enemy, .place = object().position(), .source = enemy->position(), .distance = dist});
}

void StageAnimationHandler::SendKnockDown(const Actor& enemy, float dist) {
  SendKnockDown(enemy ? enemy->position() : object().position(), dist);
}

void StageAnimationHandler::SendKnockDown(Vec3 center, float dist) {
  Command::send(object(), Command::commandPlayKnockDown,
                commands::Knock{.place = object().position(), .source = center, .distance = dist});
}

void StageAnimationHandler::commandPlayKnockBack(const commands::Knock& knock) {
  object().setPosition(knock.place);
  if (knock.attacker) knock.attacker->setPosition(knock.source);
  if (!object().activeInTree()) return;

  const Vec3 away = groundDirection(knock.source, knock.place);
  const float dist = knock.distance == 0 ? usualKnockback : knock.distance;
  const float time = aihandler->checkCollision(away, dist) * knockbackTime / usualKnockback;
  if (time < leastKnockbackTime) return;
  StopCharge();
  StopPush();
  if (IsTransition(ActorState::KNOCKBACK)) coPush = start(PlayKnockback(*this, away * usualKnockback, time));
}

void StageAnimationHandler::commandPlayKnockDown(const commands::Knock& knock) {
  object().setPosition(knock.place);
  if (!object().activeInTree()) return;
  SetState(ActorState::KNOCKDOWN, ActorStateKNOCKDOWN::Parameters{knock.source, knock.distance});
}

float StageAnimationHandler::GetDownEventTime(std::string_view functionName) const {
  if (!aniDown || !aniDown->clip) return 0;
  const std::vector<ClipEvent>& events = aniDown->clip->events;
  const auto mark = std::ranges::find(events, functionName, &ClipEvent::name);
  return mark == events.end() ? 0 : mark->time;
}

float StageAnimationHandler::timeInFall() const {
  if (!aniDown || !aniDown->enabled) return 0;
  const float lies = GetDownEventTime("DownLoopFrameStart"), rises = GetDownEventTime("DownLoopFrameEnd");
  if (aniDown->time <= rises) return std::min(aniDown->time, lies);
  return lies * (aniDown->length() - aniDown->time) / (aniDown->length() - rises);
}

void StageAnimationHandler::DownLoopFrameStart() {
  if (status && status->isDie()) aniDown->speed = 0;
}

Sequence ActorStateDAMAGE::OnEnter(const CommandParameters&) {
  StageAnimationHandler& own = unit();
  const ActorState before = own.GetPrevState();
  if (own.soundHandler) own.soundHandler->GetHit(*own.herodata);
  own.ChangeAnimation(own.aniDamage ? own.aniDamage : own.aniDeath, PlayMode::SameLayer, 1);
  if (before == ActorState::MOVE) own.ChangeAnimation(own.aniMove, PlayMode::SameLayer, 1);
  co_await seconds(own.damageLength);

  if (before == ActorState::MOVE)
    own.playDoMove(own.aihandler->getMovingSpeed());
  else
    own.SetState(before == ActorState::INIT ? ActorState::IDLE_BATTLE : before);  // INIT can't follow DAMAGE
}

Sequence ActorStateKNOCKBACK::OnEnter(const CommandParameters& list) {
  StageAnimationHandler& own = unit();
  auto [push, time] = list.as<Parameters>();
  startSliding(own, push);
  if (own.aniDown) {
    own.ChangeAnimation(own.aniDown, PlayMode::SameLayer, 1);
    co_await seconds(staggerTime);
    time -= staggerTime;
  }
  own.ChangeAnimation(own.aniIdle, PlayMode::SameLayer, 1);
  co_await seconds(time);
  own.playIdleBattle();
}

void ActorStateKNOCKBACK::OnExit() {
  unit().SetVelocityZero();
  unit().updateDebuff();
}

Sequence ActorStateKNOCKDOWN::OnEnter(const CommandParameters& list) {
  StageAnimationHandler& own = unit();
  const auto fall = list.as<Parameters>();
  const Vec3 away = groundDirection(fall.center, own.object().position());
  const float dist = own.IsSuperMonster() ? 0 : own.aihandler->checkCollision(away, fall.distance);
  const DownClip down(own);
  own.aihandler->stopMoveToTarget();
  own.StopPush();
  own.SetVelocityZero();
  startFalling(own, 1);
  if (dist > 0)
    co_await slideDown(own, down, away, dist);
  else
    co_await seconds(down.fallTime());

  own.SetVelocityZero();
  setOpenToChainAttack(own, true);
  down.setSpeed(1);
  if (down.loops()) {
    for (float left = std::max(leastLying, lyingTime(own, down)); left > 0; left -= gameClock().frameTime) {
      down.keepLying();
      co_await nextFrame();
    }
    down.clip->time = down.loopEnd;
  }
  co_await seconds(down.restTime());
  own.playIdleBattle();
  own.updateDebuffAndFearRun();
}

void ActorStateKNOCKDOWN::OnExit() {
  StageAnimationHandler& own = unit();
  if (!own.isPushing && !own.isCharging) own.SetVelocityZero();  // the state may end while the unit slides
  setOpenToChainAttack(own, false);
  own.updateDebuff();
}

Sequence ActorStateCHAINKNOCKDOWN::OnEnter(const CommandParameters&) {
  StageAnimationHandler& own = unit();
  const DownClip down(own);
  float speed = 1 / GameTimeManager::CHAIN_VALUE;  // so that the clips keep their normal speed
  own.IsPlayKnockDownInChainSkillEnd = false;
  own.aihandler->stopMoveToTarget();

  const float rising = std::max(fallWithoutClip, down.loopEnd);
  startFalling(own, speed);
  if (down.clip) down.clip->time = rising;
  co_await realSeconds(down.clip ? down.clip->length() - rising : lyingWithoutClip);
  own.ChangeAnimation(own.aniIdle, PlayMode::All, speed);
  co_await until([&own] { return own.IsPlayKnockDownInChainSkillEnd; });

  own.aihandler->stopMoveToTarget();
  startFalling(own, speed);
  co_await realSeconds(down.fallTime());
  if (down.loops()) {
    for (float left = lyingTime(own, down); left > 0; left -= gameClock().realFrameTime) {
      if (const float scale = gameClock().timeScale; scale > 0) speed = 1 / scale;
      down.setSpeed(speed);
      down.keepLying();
      co_await nextFrame();
    }
    down.clip->time = down.loopEnd;
  }
  co_await realSeconds(down.restTime());
  own.aihandler->resetAI();
  own.playIdleBattle();
  own.updateDebuffAndFearRun();
}

void ActorStateCHAINKNOCKDOWN::OnExit() { unit().updateDebuff(); }
