// Damage and healing. A hit is calculated and sent on the victim's side, and applied by the command's handler.
#include <algorithm>
#include <cstdlib>

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/life_commands.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/floating_number.h"
#include "battle/hud/setting_panel.h"
#include "battle/interaction/interaction_manager.h"
#include "battle/loading/stage_resource_manager.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/sound/sound_handler.h"
#include "battle/units/config.h"
#include "battle/units/stage_animation_handler.h"
#include "core/assets/object_pool.h"
#include "core/base/mathfx.h"
#include "core/base/setting_manager.h"
#include "data/tables/buff_kind.h"
#include "data/tables/stage_unit_script.h"

using namespace engine;
using enum Unit::BUFF_KIND;
using Actor = StageAnimationHandler::Actor;

namespace {

// Applied after the knockdown bonus and rounded down: a chain hit of 101 is stored as 50.
constexpr float chainDamageShare = 0.5f;
constexpr int drainParts = 3;  // one second apart

// Clip events that count as one hit each when setHitCount divides a skill's damage. Throws that
// carry a buff count too.
constexpr std::string_view hitEvents[] = {"DamageEvent", "ThrowEvent", "ThrowBuffEvent", "ThrowAheadEvent",
                                          "ThrowAheadBuffEvent"};

// The attacker's buff with the chance in percent, and the buff that the victim gets.
struct ControlRoll {
  Unit::BUFF_KIND rate;
  int buff;
};
// Each roll advances the battle's seed, so the order of these rows is part of the result.
// Reordering them changes the outcome of a battle with the same seed.
constexpr ControlRoll controlRolls[] = {{BUFF_RATE_STUN, Config::BUFF_ID_STUN},
                                        {BUFF_RATE_FEAR, Config::BUFF_ID_FEAR},
                                        {BUFF_RATE_DONT_MOVE, Config::BUFF_ID_DONT_MOVE}};

// Units that lie on the ground take more damage.
int GetKnockDownDamage(const StageAnimationHandler& victim, float amount) {
  // The fraction is cut off, so a tiny amount can become 0, which commandDoDamageEvent ignores.
  return truncated(victim.isKnocked() ? amount * StageAnimationHandler::KNOCK_DOWN_DAMAGE_VALUE : amount);
}

// Whether the unit is invulnerable; if so, shows a text.
bool wardsOff(StageAnimationHandler& unit) {
  if (!unit.buffHandler || !unit.buffHandler->getBuffExist(BUFF_SUPER_DEF)) return false;
  unit.SetBuffText(BUFF_SUPER_DEF);
  return true;
}

// Refuses units that are dead, inactive or reviving. A unit without a status isn't taken for dead.
bool canBeHurt(const StageAnimationHandler& unit) {
  const bool isOut = (unit.status && unit.status->isDie()) || unit.GetNowState() == ActorState::REVIVAL;
  return unit.alive() && unit.object().activeInTree() && !isOut;
}

void sendStat(const Actor& unit, StageUnitStatus::STAT stat, int amount) {
  if (unit) Command::send(unit, commands::Stat{.which = stat, .amount = amount});
}

// Counts hits of normal attacks and explosions, whose damage the battle log lists under SKILL_. Hits of a summoned unit
// count for itself, not for its owner. Reflected damage isn't counted.
void countNormalHit(const Actor& victim, const HitEvent& hit) {
  if (hit.skill || hit.secondary) return;
  if (const StageAIHandler* ai = StageAIHandler::of(victim)) ++ai->status->dmgStat->normalHitsTaken;
  if (const StageAIHandler* ai = StageAIHandler::of(hit.attacker)) ++ai->status->dmgStat->normalHitsGiven;
}

// Skill hits are listed under COMMON_ and the others under SKILL_, on both sides. Damage by a
// summoned unit is credited to its owner and always as SKILL_GIVE_DAMAGE, while the attack count
// stays with the summoned unit.
void countHit(const Actor& victim, const HitEvent& hit) {
  using enum StageUnitStatus::STAT;
  if (hit.skill) sendStat(victim, COMMON_DAMAGE_COUNT, 1);
  sendStat(victim, hit.skill ? COMMON_GET_DAMAGE : SKILL_GET_DAMAGE, hit.damage);
  if (hit.skill) sendStat(hit.attacker, COMMON_ATTACK_COUNT, 1);

  if (const StageAIHandler* ai = StageAIHandler::of(hit.attacker); ai && ai->summonOwner)
    sendStat(ai->summonOwner, SKILL_GIVE_DAMAGE, hit.damage);
  else
    sendStat(hit.attacker, hit.skill ? COMMON_GIVE_DAMAGE : SKILL_GIVE_DAMAGE, hit.damage);
  countNormalHit(victim, hit);
}

// Checks the buff instead of `isSleep`, which isn't set yet if the unit fell asleep while it was lying.
void wake(StageAnimationHandler& victim) {
  if (!victim.buffHandler || !victim.buffHandler->getBuffExist(BUFF_SLEEP)) return;
  victim.buffHandler->removeBuffInDamage();
  victim.isSleep = false;
}

// A unit with isCantMove above 0 is neither thrown back nor knocked down, but still plays its
// damage animation and shows the number.
void react(StageAnimationHandler& victim, const HitEvent& hit) {
  victim.playDamage();
  if (victim.isCantMove <= 0) {
    victim.doKnockBack(hit.attacker);
    victim.doKnockDown(hit.attacker);
  }
  victim.ShowDamageFont(hit);
}

// Adds buffs by the attacker's chances. Draws from the battle's seed, once for each chance that the attacker has. Some
// seeds draw negative numbers.
void weaken(StageAnimationHandler& victim, const Actor& attacker, const StageBuffHandler& attackerBuffs) {
  if (attackerBuffs.getConditionFBuffExist()) victim.conditionBuff->SetConditionF(attackerBuffs);
  for (const ControlRoll& roll : controlRolls) {
    const float rate = attackerBuffs.getBuffValue(roll.rate);
    // The sign of the draw is dropped, so at a rate of 30 both 12 and -12 succeed and 31 fails. A
    // rate of 0 short-circuits before the draw and leaves the seed as it was.
    if (rate > 0 && rate >= float(std::abs(Mathfx::Range(0, 100))))
      victim.buffHandler->addActiveBuff(roll.buff, attacker);
  }
}

// Heals the attacker by a share of the damage: 200 at a rate of 15 gives 30. It goes through
// playRegenHP, so a cursed attacker is hurt instead.
void playHPDrain(StageAnimationHandler& attacker, int amount) {
  const float rate = attacker.buffHandler->getBuffValue(BUFF_RATE_HP_DRAIN);
  if (rate > 0) attacker.playRegenHP(truncated(percentOf(amount, rate)));
}

void drainAndReflect(StageAnimationHandler& victim, StageAnimationHandler& attacker, int amount) {
  // Both values are read before the healing below, which can turn into damage if the victim is
  // cursed.
  const float drain = victim.buffHandler->getBuffValue(BUFF_RATE_HP_DAMAGE_DRAIN);
  const float reflection = victim.buffHandler->getBuffValue(BUFF_REVERSE_DAMAGE);
  if (drain > 0) victim.playRegenHP(truncated(percentOf(amount, drain)));
  // At a reflection of 10, a hit of 200 sends back 20, or more if the attacker is lying down. The
  // hit is marked secondary so that followUp doesn't reflect it again; two reflecting units would
  // otherwise hit each other endlessly.
  if (const int reflected = GetKnockDownDamage(attacker, percentOf(amount, reflection)); reflected > 0)
    StageAnimationHandler::sendCommandDoDamageEvent(
        attacker.object(),
        {.attacker = victim.object(), .damage = reflected, .secondary = true, .knocked = victim.isKnocked()});
}

// Victim and attacker may be destroyed meanwhile: an object breaks during the hit that destroys it.
void followUp(StageAnimationHandler& victim, const HitEvent& hit) {
  // A hit whose attacker is gone leaves no trace in the statistics and has no side effects.
  if (!hit.attacker) return;
  countHit(victim.object(), hit);
  StageAnimationHandler* attacker = StageAnimationHandler::of(hit.attacker);
  if (!attacker || !attacker->buffHandler) return;

  if (victim.alive()) weaken(victim, hit.attacker, *attacker->buffHandler);
  // Draining needs a direct hit on somebody else. Self-inflicted and reflected damage therefore
  // never heals the one who dealt it.
  if (attacker != &victim && !hit.secondary) playHPDrain(*attacker, hit.damage);
  if (victim.alive() && !hit.secondary) drainAndReflect(victim, *attacker, hit.damage);
  // The attacker is tested again because the reflected damage just above may have destroyed it.
  if (victim.alive() && hit.attacker) victim.aihandler->retargetInDamage(hit.attacker);
}

// The first part comes at once, the others after one and two seconds.
Sequence hpDamageDrain(StageAnimationHandler& unit, int part) {
  for (int i = 0; i < drainParts; ++i) {
    unit.playRegenHP(part);
    co_await seconds(1);
  }
}

// A unit without an AI counts as not blue and gets the mob numbers.
bool isBlue(const StageAnimationHandler& unit) { return unit.aihandler && unit.aihandler->IsBlueTeam(); }

// Takes a floating number from the pool. The numbers of both sides share one layer.
Actor takeNumber(const StageResourceManager& hub, const Actor& prefab) {
  const Actor number = ObjectPool::Instance()->doInstantiate(prefab);
  if (number) number->setParent(hub.getEffect2dDamageParent(true));
  return number;
}

}  // namespace

// Counts the hits in each skill's clip so that setDamage can split the damage among them. A loop
// skill repeats its clip: 3 events with a Loop of 2 give 6 hits. A missing animation is stored as
// 0.
void StageAnimationHandler::setHitCount() {
  const auto hits = [](const ClipEvent& event) { return std::ranges::count(hitEvents, event.name) > 0; };
  for (std::size_t index = 0; index < aniSkills.size(); ++index) {
    const Animation& clip = aniSkills[index];
    const HeroSkill& skill = script->GetSkill(int(index));
    int count = clip && clip->clip ? int(std::ranges::count_if(clip->clip->events, hits)) : 0;
    if (skill.IsLoopSkill()) count *= truncated(skill.Loop);
    skillHitCountList[index] = count;
  }
}

int StageAnimationHandler::getHitCount(int index) const {
  // Never below 1, because setDamage divides by it. A negative index, meaning no skill animation,
  // also gives 1.
  return index < 0 ? 1 : std::max(skillHitCountList.at(std::size_t(index)), 1);
}

// ---- Calculating and sending hits

HitEvent StageAnimationHandler::setCollisionDamage(const Actor& attacker) const {
  // Runs on the victim but takes the numbers from the attacker's battle data, for the skill that
  // the attacker is playing now. The damage is that of the whole skill. An attacker without battle
  // data leaves only the attacker field set.
  const StageAnimationHandler* other = of(attacker);
  if (!other || !other->battleData) return {.attacker = attacker};
  bool isCritical = false;
  const int damage = other->battleData->GetLastDamage(object(), other->GetCurrentSkillAnimationIndex(), isCritical);
  return {.attacker = attacker, .damage = damage, .critical = isCritical};
}

// The share of one hit out of a skill with several. The division is between integers: 100 over 3
// hits gives 33 each, and the remainder is lost.
HitEvent StageAnimationHandler::setDamage(const Actor& attacker) const {
  HitEvent hit = setCollisionDamage(attacker);
  if (const StageAnimationHandler* other = of(attacker))
    hit.damage /= other->getHitCount(other->GetCurrentSkillAnimationIndex());
  return hit;
}

// Completes a calculated hit with the victim's state and sends it. The knockdown bonus is added
// here, so callers must pass the damage without it. Dead or inactive units are sorted out before
// wardsOff, which would show a text.
void StageAnimationHandler::doDamageEvent(HitEvent hit, bool /*isMelee*/) {
  const StageAnimationHandler* other = of(hit.attacker);
  if (!other || !canBeHurt(*this) || wardsOff(*this)) return;
  if (hit.critical && soundHandler) soundHandler->PlayHitCriticalSound();

  // Read when the hit lands, so the attacker's animation at this moment decides whether it counts
  // as a skill or a chain hit.
  const int index = other->GetCurrentSkillAnimationIndex();
  hit.damage = GetKnockDownDamage(*this, float(hit.damage));
  hit.skill = index >= StageUnitScript::fixedSkill;
  hit.knocked = isKnocked();
  hit.chain = index == StageUnitScript::chainSkill;
  // Chain hits are held back instead of sent. They cost no HP and appear in no statistics until
  // ShowChainAttackTotalDamage releases them.
  if (!hit.chain) return Command::send(object(), Command::commandDoDamageEvent, hit);
  hit.damage = truncated(float(hit.damage) * chainDamageShare);
  chainAttackParams.push_back(hit);
}

void StageAnimationHandler::doTimeLimitDamage(const Actor& attacker, float DamageRate, float delay) {
  if (canBeHurt(*this)) start(coDoTimeLimitDamage(attacker, DamageRate, delay));
}

// The attacker is taken by value because the sequence outlives the call.
Sequence StageAnimationHandler::coDoTimeLimitDamage(Actor attacker, float DamageRate, float delay) {
  // The damage is fixed before the delay, from the attacker's present numbers. Knockdown and the
  // kind of hit are judged afterwards in doDamageEvent, which also repeats the checks for death
  // and invulnerability.
  HitEvent hit = setCollisionDamage(attacker);
  hit.damage = truncated(float(hit.damage) * DamageRate);
  if (wardsOff(*this)) co_return;
  co_await seconds(delay);
  doDamageEvent(hit, false);
}

void StageAnimationHandler::doExplosionDamageEvent(const Actor& exploding) {
  const StageAnimationHandler* bomb = of(exploding);
  if (!bomb) return;
  // The bonus is added here because sendCommandDoDamageEvent sends the amount as it is. The skill
  // flag isn't set either, so countNormalHit counts the explosion.
  const int amount = GetKnockDownDamage(*this, float(bomb->battleData->GetDeathDamage()));
  sendCommandDoDamageEvent(object(), {.attacker = exploding, .damage = amount, .knocked = isKnocked()});
}

// For hits whose damage is already final, such as reflections, explosions and released chain hits.
// It only checks that the victim can take them; adding the knockdown bonus here would count it
// twice.
void StageAnimationHandler::sendCommandDoDamageEvent(const Actor& target, const HitEvent& hit) {
  StageAnimationHandler* victim = of(target);
  if (victim && !wardsOff(*victim) && canBeHurt(*victim)) Command::send(target, Command::commandDoDamageEvent, hit);
}

// Sums what is still held back for one attacker, already halved. A null actor gives 0, even if
// stored hits have lost their attacker.
int StageAnimationHandler::GetChainAttackDamageByActor(const Actor& actor) const {
  int sum = 0;
  for (const HitEvent& hit : chainAttackParams)
    if (actor && hit.attacker == actor) sum += hit.damage;
  return sum;
}

void StageAnimationHandler::ShowChainAttackTotalDamage() {
  // The list is emptied before the first hit is sent, so a chain hit added meanwhile starts a new
  // list and doesn't disturb this loop.
  for (const HitEvent& hit : std::exchange(chainAttackParams, {})) sendCommandDoDamageEvent(object(), hit);
}

// ---- Applying hits

void StageAnimationHandler::commandDoDamageEvent(const HitEvent& hit) {
  // Tested again on arrival, since the state may have changed after the command was sent.
  if (GetNowState() == ActorState::REVIVAL) return;
  if (hit.damage < 1 || !script) return;

  // Comes after the test for damage, so a hit of 0 doesn't wake a sleeping unit.
  wake(*this);
  // A blow that would use up the HP is handed to the interaction instead, and the HP stays as it
  // is. With 50 HP left, a hit of 50 goes there and one of 49 is applied normally.
  if (script->kind == Unit::KIND::INTERACTION && hit.damage >= status->GetCurrentHP()) {
    if (const auto interaction = object().get<InteractionHandler>()) interaction->CheckDie(hit.attacker, hit.damage);
    return;
  }
  status->updateCurrentHP(hit.damage);
  playDamageDirection(hit.attacker);
  // Death is handled before any reaction. It can destroy the unit, so alive() is asked afterwards
  // and a destroyed unit plays no animation and shows no number.
  if (status->isDie()) checkDie(hit.attacker);
  if (alive()) react(*this, hit);
  // Called even if the unit is gone, because the attacker still gets its statistics and its
  // drained HP.
  followUp(*this, hit);
}

void StageAnimationHandler::playDamageDirection(const Actor& attacker) {
  const StageAnimationHandler* other = of(attacker);
  if (actorFxEvent && other)
    actorFxEvent->SetDamageShader(other->script && Unit::isHeroDirectionKind(other->script->kind));
}

// ---- Healing

void StageAnimationHandler::playRegenHP(int value) {
  // Positive values heal and negative ones hurt: -30 becomes a hit of 30 by the unit on itself.
  // Such hits are secondary, so they trigger neither drain nor reflection.
  const Actor own = object();
  if (value == 0) return;
  if (value < 0) return sendCommandDoDamageEvent(own, {.attacker = own, .damage = -value, .secondary = true});
  // The curse turns healing into damage of the same size, increased if the unit is lying down.
  if (buffHandler->getBuffExist(BUFF_CURSE_DAMAGE)) {
    const int amount = GetKnockDownDamage(*this, float(value));
    return sendCommandDoDamageEvent(own,
                                    {.attacker = own, .damage = amount, .secondary = true, .knocked = isKnocked()});
  }
  ShowRegenFont(value);
  // A dead unit still shows the number but gets no HP, so healing can't bring it back.
  if (!status->isDie()) sendStat(own, StageUnitStatus::HEAL_POINT, value);
}

// Takes a percentage of the base HP, not of what is left: 5 percent of 2000 heals 100.
void StageAnimationHandler::playRegenHPRate(float percent) {
  playRegenHP(truncated(percentOf(status->GetBaseHP(), percent)));
}

// Divides the healing into equal parts and rounds each down: 10 percent of 200 is 20, which gives
// three parts of 6. If a part comes to 0, playRegenHP does nothing.
void StageAnimationHandler::playHPDamageDrain(float rate, int amount) {
  start(hpDamageDrain(*this, truncated(percentOf(amount, rate) / drainParts)));
}

// ---- Floating numbers

Actor StageAnimationHandler::ShowDamageFont(const HitEvent& hit) {
  // The player's setting hides damage numbers only. ShowRegenFont doesn't ask for it.
  if (!resourcemanager || !SettingManager::Instance()->GetBattleSettings(SettingPanel::DAMAGE_EFFECT)) return {};
  const StageResourceManager& hub = *resourcemanager;
  const Actor& plain = isBlue(*this) ? hub.HeroFxNumber : hub.MobFxNumber;
  const Actor& critical = isBlue(*this) ? hub.HeroFxNumberCritical : hub.MobFxNumberCritical;
  // The first match wins: a critical chain hit looks like a chain hit, and a critical hit on a
  // lying unit looks like a knockdown hit.
  const Actor number = takeNumber(hub, hit.chain      ? hub.ChainAttackFxNumber
                                       : hit.knocked  ? hub.KnockDownFxNumber
                                       : hit.critical ? critical
                                                      : plain);
  if (number) number->get<DamageFontHandler>()->Show(hit.damage, object(), hit.chain);
  return number;
}

Actor StageAnimationHandler::ShowRegenFont(int value) {
  if (!resourcemanager) return {};
  const StageResourceManager& hub = *resourcemanager;
  // Uses the same layer as the damage numbers, with a prefab for the side of the healed unit. The
  // result is null if the pool gives no object.
  const Actor number = takeNumber(hub, isBlue(*this) ? hub.HeroFxNumberStrength : hub.MobFxNumberStrength);
  if (number) number->get<StrengthFontHandler>()->Show(value, object());
  return number;
}
