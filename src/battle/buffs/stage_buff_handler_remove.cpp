// StageBuffHandler: how a unit loses buffs. A command refers to a buff by its position in its list.
#include <algorithm>

#include "battle/buffs/stage_buff_handler.h"
#include "battle/buffs/summon_buff.h"
#include "battle/commands/buff_commands.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/buff_kind.h"
#include "data/tables/stage_unit_script.h"

using namespace engine;

namespace {

template <class Match>
std::optional<int> firstOf(const Buffs& list, const Match& matches) {
  const auto found = std::ranges::find_if(list, [&matches](const BuffPtr& buff) { return matches(*buff); });
  return found == list.end() ? std::nullopt : std::optional(int(found - list.begin()));
}

// Removes the buffs from the last to the first, because a removal shifts the positions after it. The end of one buff
// may remove others, so `i` is checked each time.
template <class Match>
void removeEach(SceneObject& unit, Command::Type command, const Buffs& list, const Match& matches) {
  for (std::size_t i = list.size(); i-- > 0;)
    if (i < list.size() && matches(*list[i])) Command::send(unit, command, commands::BuffRemoval{int(i)});
}

bool isIn(const Buffs& list, int position) {
  if (position >= 0 && position < std::ssize(list)) return true;
  logWarning("A command removes a buff that isn't there: " + std::to_string(position));
  return false;
}

}  // namespace

template <class Match>
void StageBuffHandler::removeActiveBuffs(const Match& matches) {
  removeEach(object(), Command::commandRemoveActiveBuff, buffList, matches);
}

template <class Match>
void StageBuffHandler::removePassiveBuffs(const Match& matches) {
  removeEach(object(), Command::commandRemovePassiveBuff, passiveList, matches);
}

void StageBuffHandler::removeActiveBuff(const IBuff& buff) {
  if (const auto position = firstOf(buffList, [&buff](const IBuff& other) { return &other == &buff; }))
    Command::send(object(), Command::commandRemoveActiveBuff, commands::BuffRemoval{*position});
}

void StageBuffHandler::removePassiveBuff(const IBuff& buff) {
  removePassiveBuff(BuffManager::Buff{buff.Attacker, buff.Script, buff.AddType, buff.AddIndex, buff.AddBuffIndex});
}

void StageBuffHandler::removePassiveBuff(const BuffManager::Buff& buff) {
  if (const auto position = positionOf(buff))
    Command::send(object(), Command::commandRemovePassiveBuff, commands::BuffRemoval{*position});
}

std::optional<int> StageBuffHandler::positionOf(const BuffManager::Buff& buff) const {
  return firstOf(passiveList, [&buff](const IBuff& other) {
    return other.IsSameBuff(buff.attacker, buff.buffScript, buff.addType, buff.addIndex, buff.addBuffIndex);
  });
}

void StageBuffHandler::removeAllBuff() {
  const auto all = [](const IBuff&) { return true; };
  removeActiveBuffs(all);
  removePassiveBuffs(all);
}

void StageBuffHandler::removeBuffInDamage() {
  removeActiveBuffs([](const IBuff& buff) { return buff.Script->Kind == BUFF_KIND::BUFF_SLEEP; });
}

void StageBuffHandler::RemoveLoopSkillPassive(const GameObject& attacker) {
  removeActiveBuffs([&attacker](const IBuff& buff) { return buff.IsLoop && buff.Attacker == attacker; });
}

void StageBuffHandler::RemoveExceptionActiveBuff(const GameObject& attacker, BUFF_KIND kind) {
  removeActiveBuffs([&](const IBuff& buff) { return buff.Script->Kind == kind && buff.Attacker == attacker; });
}

void StageBuffHandler::removeBuffInSummonDie(const GameObject& summon) {
  for (const Buffs* list : {&buffList, &passiveList})
    for (const BuffPtr& buff : *list)
      if (const auto summoning = std::dynamic_pointer_cast<BuffSummon>(buff); summoning && summoning->has(summon))
        return summoning->lose(summon);
}

void StageBuffHandler::removeRaceAllPassiveBuff(Unit::RACE race) {
  if (unitScript->race != race) return;
  removePassiveBuffs([](const IBuff& buff) {
    return buff.AddType == IBuff::BUFF_ADD_TYPE::PASSIVE && !buff.Script->IsPassiveDelBuff();
  });
  if (CheckGetCountFirstEnemy()) anihandler->removeGetCountFirstEnemy();
  RemoveAllSpecialBuff();
}

void StageBuffHandler::removeActiveBuffShowRoom(int id) {
  if (const auto position = firstOf(buffList, [id](const IBuff& buff) { return buff.Script->ID == id; }))
    doRemoveActiveBuff(*position);
}

void StageBuffHandler::commandRemoveActiveBuff(const commands::BuffRemoval& removal) {
  if (isIn(buffList, removal.position)) doRemoveActiveBuff(removal.position);
}

void StageBuffHandler::doRemoveActiveBuff(int position) {
  const BuffPtr buff = takeOut(buffList, position);
  buff->DoEnd();
  buff->Delete();
  ChechExistBuffDebuff();
}

void StageBuffHandler::commandRemovePassiveBuff(const commands::BuffRemoval& removal) {
  if (!isIn(passiveList, removal.position)) return;
  const BuffPtr buff = takeOut(passiveList, removal.position);
  if (!isPart()) buff->DoEnd();
  buff->Delete();
}

BuffPtr StageBuffHandler::takeOut(Buffs& list, int position) {
  const BuffPtr buff = list[std::size_t(position)];
  onRemoveBuffEvent(buff);
  if (const auto place = std::ranges::find(list, buff); place != list.end()) list.erase(place);
  return buff;
}
