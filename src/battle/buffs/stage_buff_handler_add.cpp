// StageBuffHandler: how a unit gets buffs, and what can prevent it.
#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/ibuff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/buff_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/config.h"
#include "battle/units/stage_animation_handler.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_kind.h"
#include "data/tables/mod_script.h"
#include "engine/base/random.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using enum Unit::BUFF_KIND;

namespace {

using ADD_TYPE = IBuff::BUFF_ADD_TYPE;

// Weakens the opponent of the first duel, which the player is meant to win.
constexpr int tutorialOpponentBuffId = 7002;

// Uses engine/base/random.h, not the random numbers that a replay repeats: a replay draws here, too, but ignores the
// result.
bool happens(float percent) { return float(randomInt(0, 100)) < percent; }

Unit::BUFF_KIND resistanceTo(Unit::BUFF_KIND kind) {
  // clang-format off
  switch (kind) {
    case BUFF_KNOCK_DOWN: return BUFF_KNOCK_DOWN_RESIST;
    case BUFF_STUN:       return BUFF_STUN_RESIST;
    case BUFF_KNOCK_BACK: return BUFF_KNOCK_BACK_RESIST;
    case BUFF_FEAR:       return BUFF_FEAR_RESIST;
    case BUFF_SLEEP:      return BUFF_SLEEP_RESIST;
    case BUFF_SILENCE:    return BUFF_SILENCE_RESIST;
    case BUFF_PROVOKE:    return BUFF_PROVOKE_RESIST;
    case BUFF_DONT_MOVE:  return BUFF_DONT_MOVE_RESIST;
    case BUFF_PULLING:
    case BUFF_PULLING2:   return BUFF_PULLING_RESIST;
    default:              return NONE;
  }
  // clang-format on
}

}  // namespace

void StageBuffHandler::addActiveBuff(int id, const GameObject& attacker, bool isLoop, bool isAddAllSupermonster,
                                     bool isInteractionBuff) {
  const TableRow<BuffScript> script = BuffScript::GET(id);
  if (!CheckAddBuffOK(script.get()) || (isLoop && ExistLoopSkillBuff(attacker, script))) return;
  if (!isInteractionBuff)
    if (const auto reason = CheckResist(*script)) return anihandler->SetBuffText(*reason);
  Command::send(object(), commands::ActiveBuff{.attacker = attacker,
                                               .id = id,
                                               .isLoop = isLoop,
                                               .isAddAllSupermonster = isAddAllSupermonster,
                                               .isInteractionBuff = isInteractionBuff});
}

void StageBuffHandler::commandAddActiveBuff(const commands::ActiveBuff& buff) {
  const TableRow<BuffScript> script = BuffScript::GET(buff.id);
  if (!script) return logWarning(format("A command adds the unknown buff {0}", buff.id));

  if (const auto boss = GetSuperMonsterController(); boss && buff.isAddAllSupermonster)
    boss->AddActiveBuffAtAllParts(object(), buff.attacker, script->ID, buff.isLoop);
  doAddActiveBuff(script, buff.attacker, buff.isLoop, buff.isInteractionBuff);
}

void StageBuffHandler::addActiveBuffShowRoom(int id, const GameObject& attacker) {
  if (const TableRow<BuffScript> script = BuffScript::GET(id)) doAddActiveBuff(script, attacker, false, false);
}

void StageBuffHandler::doAddActiveBuff(const TableRow<BuffScript>& script, const GameObject& attacker, bool isLoop,
                                       bool isBigText) {
  const BuffPtr buff = IBuffManager::InitIBuff(*script);
  buff->InitActiveBuff(attacker, object(), script, isLoop);
  buffList.push_back(buff);
  if (!isPart()) {
    setBuffString(*script, isBigText);
    buff->DoBegin();
  }
  ChechExistBuffDebuff();
  announce(buffList, buff);
}

// Skips a buff that has been removed already, as when it has killed its unit.
void StageBuffHandler::announce(const Buffs& list, const BuffPtr& buff) const {
  if (std::ranges::count(list, buff) > 0) onAddBuffEvent(buff);
}

bool StageBuffHandler::CheckAddBuffOK(const BuffScript* script) const {
  if (!script || script->Kind <= NONE || status->isEnd() || Unit::isObject(unitScript->kind)) return false;
  if (script->Kind != BUFF_HERO_OUT) return true;
  // A hero that left the field while it revives would never get up.
  return unitScript->kind == Unit::KIND::HERO && !getBuffExist(BUFF_HERO_OUT) &&
         anihandler->GetNowState() != ActorState::REVIVAL;
}

bool StageBuffHandler::ExistLoopSkillBuff(const GameObject& attacker, const TableRow<BuffScript>& script) const {
  return std::ranges::any_of(buffList, [&](const BuffPtr& buff) {
    return buff->IsLoop && buff->Attacker == attacker && buff->Script->ID == script->ID;
  });
}

std::optional<Unit::BUFF_KIND> StageBuffHandler::CheckResist(const BuffScript& script) const {
  if (script.IsDebuff() && CheckDebuffImmuneResist()) return BUFF_BAD_BUFF_IMMUNE_RESIST;
  if (CheckDebuffResist(script)) return NONE;
  if (!script.IsDebuff() && getBuffExist(BUFF_GOOD_BUFF_IMMUNE)) return BUFF_GOOD_BUFF_IMMUNE;
  if (script.IsDebuff() && getBuffExist(BUFF_SUPER_DEF)) return BUFF_SUPER_DEF;
  if (script.Sort == Unit::BUFF_SORT::DEBUFF && getBuffExist(BUFF_BAD_BUFF_IMMUNE)) return BUFF_BAD_BUFF_IMMUNE;
  return std::nullopt;
}

bool StageBuffHandler::CheckDebuffResist(const BuffScript& script) const {
  const BUFF_KIND resistance = resistanceTo(script.Kind);
  return happens(resistance == NONE ? 0 : getBuffValue(resistance)) ||
         Unit::IsResistanceBuff(unitScript->resistance, script.Kind);
}

bool StageBuffHandler::CheckDebuffImmuneResist() const { return happens(getBuffValue(BUFF_BAD_BUFF_IMMUNE_RESIST)); }

void StageBuffHandler::addPassiveBuff(const BuffManager::Buff& buff, bool isAddAllSupermonster, bool isFirstStart,
                                      bool isRevival) {
  if (!CheckAddBuffOK(buff.buffScript.get()) || CheckPassiveResist()) return;
  if (!IsSpecialBuffAddOK(isFirstStart, isRevival, buff) || positionOf(buff)) return;

  if (const auto boss = GetSuperMonsterController(); boss && isAddAllSupermonster)
    boss->AddPassiveBuffAtAllParts(object(), buff, isFirstStart);
  Command::send(object(), commands::PassiveBuff{.attacker = buff.attacker,
                                                .id = buff.buffScript->ID,
                                                .isFirstStart = isFirstStart,
                                                .addType = int(buff.addType),
                                                .addIndex = buff.addIndex,
                                                .addBuffIndex = buff.addBuffIndex});
}

void StageBuffHandler::commandAddPassiveBuff(const commands::PassiveBuff& added) {
  const BuffManager::Buff source{added.attacker, BuffScript::GET(added.id), ADD_TYPE(added.addType), added.addIndex,
                                 added.addBuffIndex};
  if (!source.buffScript || (source.addType != ADD_TYPE::PASSIVE && source.addType != ADD_TYPE::MOD))
    return logWarning(format("A command adds the unknown passive buff {0} of type {1}", added.id, added.addType));

  // A revival buff that has outlived a death keeps the uses that it has left.
  const bool isKept = IsOnceBuff(added.isFirstStart, source.buffScript->Kind);
  BuffPtr buff = isKept ? GetSpecialIBuff(source) : nullptr;
  if (!buff) {
    buff = IBuffManager::InitIBuff(*source.buffScript);
    buff->InitBuff(source.attacker, object(), source.buffScript, source.addType, source.addIndex, source.addBuffIndex,
                   true);
  }
  const bool wasWhole = status->GetCurrentHP() >= status->GetBaseHP();
  passiveList.push_back(buff);
  if (const auto conditions = object().get<ConditionBuffManager>()) conditions->startPassiveBuff(buff);
  if (!isKept && !isPart()) buff->DoBegin();
  announce(passiveList, buff);
  if (!added.isFirstStart || !wasWhole) return;
  // Sets the initial hit points again. They must not depend on whether the buff's giver starts before or after this
  // unit, because a replay doesn't keep that order.
  status->setInitialHP();
  status->UpdateHP();
}

bool StageBuffHandler::CheckPassiveResist() const {
  return (unitScript->race == Unit::RACE::HISTORY && getBuffExist(BUFF_HISTORY_PASSIVE_DEL)) ||
         (unitScript->race == Unit::RACE::MYTHOLOGY && getBuffExist(BUFF_MYTH_PASSIVE_DEL)) ||
         (unitScript->race == Unit::RACE::LITERATURE && getBuffExist(BUFF_LITERATURE_PASSIVE_DEL));
}

void StageBuffHandler::addUnitBuff(bool isFirstStart, bool isRevival) {
  const Ref<StageResourceManager> hub = battle::hub();
  if (!hub || !hub->buffmanager) return;
  for (const BuffManager::Buff& buff : ownBuffs())
    if (IsSpecialBuffAddOK(isFirstStart, isRevival, buff))
      hub->buffmanager->addPassiveBuff(object(), buff.buffScript, buff.targetType, buff.addType, buff.addIndex,
                                       buff.addBuffIndex, isFirstStart, isRevival);
}

std::vector<BuffManager::Buff> StageBuffHandler::ownBuffs() const {
  constexpr HeroSkill::TARGET self = HeroSkill::TARGET::SELF;
  const HeroData& hero = *status->herodata;
  std::vector<BuffManager::Buff> own;
  const auto add = [&](TableRow<BuffScript> script, HeroSkill::TARGET target, ADD_TYPE type, int index, int number) {
    if (script) own.push_back({object(), std::move(script), type, index, number, target});
  };
  const auto addBuff = [&](int index) {
    const HeroSkill& skill = unitScript->GetSkill(index);
    if (!skill.isCreateHeroPassiveSkill()) return;
    add(skill.Buff1, skill.Target, ADD_TYPE::PASSIVE, index, 0);
    add(skill.Buff2, skill.Target, ADD_TYPE::PASSIVE, index, 1);
    add(skill.MyBuff, self, ADD_TYPE::PASSIVE, index, 2);
  };
  const auto addModBuff = [&](int slot) {
    if (const TableRow<ModScript> mod = ModScript::GET(hero.ModID[std::size_t(slot)]))
      for (int i = 0; i < ModScript::BUFF_MAX; ++i) add(mod->GetBuff(i), self, ADD_TYPE::MOD, slot, i);
  };
  const auto addBattleBuff = [&](int id, int number = IBuff::noIndex) {
    add(BuffScript::GET(id), self, ADD_TYPE::PASSIVE, IBuff::noIndex, number);
  };

  addBuff(StageUnitScript::fixedSkill);
  addBuff(hero.GetAdditionalSkillIndexWithDef());
  addBuff(StageUnitScript::passiveSkill);
  if (unitScript->kind == Unit::KIND::SUPERMONSTER) addBattleBuff(Config::BUFF_ID_FOR_ALL_SUPERMONSTER);
  for (int slot = 0; slot < HeroData::MOD_MAX; ++slot) addModBuff(slot);
  if (aihandler->team != StageAIHandler::RED) {
    const std::vector<int>& ids = battleMode().partyBuffs;
    for (std::size_t i = 0; i < ids.size(); ++i) addBattleBuff(ids[i], int(i));  // `i` distinguishes equal buffs
    return own;
  }
  if (Unit::isMobKind(unitScript->kind) && unitScript->IsHaveDropBuff()) addBattleBuff(unitScript->drop_buff);
  if (battleMode().isDuel && TutorialManager::Instance()->isPause) addBattleBuff(tutorialOpponentBuffId);
  return own;
}
