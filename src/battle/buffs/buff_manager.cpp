/*
 * Records which unit gives which passive buff and passes it on to the StageBuffHandler of the
 * receiving units. Registering a buff picks its targets, puts it in passiveList and gives it to
 * those targets that have started; a unit that starts later collects its share through
 * addPassiveOneTarget. Giving and removing can change passiveList while it is being walked, so the
 * loops that do so use indexes and hold their own shared_ptr.
 */
#include "battle/buffs/buff_manager.h"

#include <algorithm>

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/current_battle.h"
#include "data/tables/buff_kind.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(BuffManager)

namespace {

Ref<StageBuffHandler> buffsOf(const GameObject& unit) { return unit ? unit->get<StageBuffHandler>() : nullptr; }

bool hasStarted(const GameObject& unit) {
  const StageAIHandler* const ai = StageAIHandler::of(unit);
  return ai && ai->isStart();
}

}  // namespace

void BuffManager::addPassiveBuff(const GameObject& giver, const TableRow<BuffScript>& script,
                                 HeroSkill::TARGET targetType, bool isFirstStart, bool isRevival) {
  addPassiveBuff(giver, script, targetType, IBuff::BUFF_ADD_TYPE::PASSIVE, IBuff::noIndex, IBuff::noIndex, isFirstStart,
                 isRevival);
}

void BuffManager::addPassiveBuff(const GameObject& giver, const TableRow<BuffScript>& script,
                                 HeroSkill::TARGET targetType, IBuff::BUFF_ADD_TYPE addType, int addIndex,
                                 int addBuffIndex, bool isFirstStart, bool isRevival) {
  if (!script) return;
  const auto buff = std::make_shared<Buff>(Buff{giver, script, addType, addIndex, addBuffIndex, targetType});
  // Targets are chosen before anything is given, because AddBuffToUnit ignores units outside that
  // list. The local pointer keeps the buff alive even if giving it ends in its removal from
  // passiveList.
  buff->GetTargetList();
  passiveList.push_back(buff);
  buff->AddBuffToTargets(isFirstStart, isRevival);
}

void BuffManager::addPassiveOneTarget(const GameObject& unit, bool isFirstStart, bool isRevival) {
  // Comes before StartBuffA, which starts growth from the buffs that the unit's handler holds at
  // that moment.
  givePassiveBuffs(unit, isFirstStart, isRevival);
  if (const auto conditions = unit ? unit->get<ConditionBuffManager>() : nullptr) conditions->StartBuffA();
}

void BuffManager::givePassiveBuffs(const GameObject& unit, bool isFirstStart, bool isRevival) {
  // Objects and boss parts may have been destroyed without removing the buffs that they gave.
  std::erase_if(passiveList, [](const auto& buff) { return !buff->attacker; });
  // The size is read again on each pass, so a buff registered meanwhile is offered to the unit
  // too.
  for (std::size_t i = 0; i < passiveList.size(); ++i) {
    const std::shared_ptr<Buff> buff = passiveList[i];
    // Has to precede AddBuffToUnit, which would otherwise skip a unit that was not chosen when the
    // buff was registered.
    if (isRevival) buff->addRevived(unit);
    buff->AddBuffToUnit(unit, isFirstStart, isRevival);
  }
}

void BuffManager::removePassiveBuff(const GameObject& giver) { takeBack(giver, false); }

void BuffManager::removeExceptionPassiveBuff(const GameObject& giver) { takeBack(giver, true); }

void BuffManager::takeBack(const GameObject& giver, bool onlyExceptions) {
  // Runs from the back: with three entries i is 2, 1, 0, and an empty list ends the loop at once.
  // Removing a buff may shrink the list by more than one entry, hence the second check of i.
  for (std::size_t i = passiveList.size(); i-- > 0;) {
    if (i >= passiveList.size() || passiveList[i]->attacker != giver) continue;
    const std::shared_ptr<Buff> buff = passiveList[i];
    if (onlyExceptions && !buff->buffScript->IsExceptionPassiveBuff()) continue;
    // Off the list before the targets lose it, so that a nested call for the same giver can't find
    // it and remove it again.
    std::erase(passiveList, buff);
    buff->RemoveBuffToTargets();
  }
}

void BuffManager::RemoveExceptionActiveBuff(const GameObject& giver) {
  for (const GameObject& enemy : enemiesOf(giver))
    if (const auto buffs = buffsOf(enemy)) buffs->RemoveExceptionActiveBuff(giver, Unit::BUFF_KIND::BUFF_PROVOKE);
}

void BuffManager::removeAllBuff(const GameObject& unit, bool /*isRevival*/) {
  removePassiveBuff(unit);
  if (const auto buffs = buffsOf(unit)) buffs->removeAllBuff();
  if (unit) RemoveExceptionActiveBuff(unit);
}

void BuffManager::Buff::GetTargetList() {
  targets.clear();
  if (attacker && battle::targets()) battle::targets()->getPassiveTargetList(attacker, targetType, targets);
}

// Adds a revived unit to the targets of a buff for the whole team. Buffs for the weakest units keep their first choice.
void BuffManager::Buff::addRevived(const GameObject& unit) {
  const bool isForTeam = targetType == HeroSkill::TARGET::TEAM || targetType == HeroSkill::TARGET::SELF_AND_TEAM;
  const StageAIHandler *risen = StageAIHandler::of(unit), *giver = StageAIHandler::of(attacker);
  // The giver itself isn't added, and IsTarget keeps a unit from being listed twice after a second
  // revival.
  if (!isForTeam || !risen || !giver || risen == giver || IsTarget(unit)) return;
  if (risen->IsBlueTeam() == giver->IsBlueTeam()) targets.push_back(unit);
}

bool BuffManager::Buff::IsTarget(const GameObject& unit) const { return std::ranges::count(targets, unit) > 0; }

// Units that haven't started yet get the buff when they do.
void BuffManager::Buff::AddBuffToTargets(bool isFirstStart, bool isRevival) const {
  for (std::size_t i = 0; i < targets.size(); ++i)
    if (const GameObject unit = targets[i]; hasStarted(unit)) AddBuffToUnit(unit, isFirstStart, isRevival);
}

void BuffManager::Buff::AddBuffToUnit(const GameObject& unit, bool isFirstStart, bool isRevival) const {
  if (!IsTarget(unit)) return;
  if (const auto buffs = buffsOf(unit)) buffs->addPassiveBuff(*this, true, isFirstStart, isRevival);
}

// Removes the buff from its current targets and from those that it was given to. These can differ: another unit may be
// the weakest by now.
void BuffManager::Buff::RemoveBuffToTargets() {
  // Example: the buff went to A and the list now yields B; reached becomes A, B and both lose it.
  // If the giver is gone, the new list is empty and A is still served. GetTargetList clears the
  // moved-from vector before filling it.
  Units reached = std::move(targets);
  GetTargetList();
  for (const GameObject& unit : targets)
    if (std::ranges::count(reached, unit) == 0) reached.push_back(unit);
  for (const GameObject& unit : reached)
    if (const auto buffs = buffsOf(unit)) buffs->removePassiveBuff(*this);
}
