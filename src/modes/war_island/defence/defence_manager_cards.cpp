// The cards of a defence: which hero a card affects, what it does, and when its buffs end.
#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/ibuff.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/battle_commands.h"
#include "battle/commands/life_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "engine/scene/world.h"
#include "modes/war_island/defence/defence_buff_card_select.h"
#include "modes/war_island/defence/defence_manager.h"

using namespace engine;
using enum DefenceBuffScript::Target;

namespace {

// Returns the value by which heroes are compared; the card affects the one with the highest.
float claimOf(const GameObject& hero, DefenceBuffScript::Target target) {
  const StageAIHandler& ai = *StageAIHandler::of(hero);
  HeroBattleData& numbers = *ai.battleData;
  const float health = float(ai.status->GetCurrentHP()) / float(std::max(ai.status->GetBaseHP(), 1));
  const auto attack = float(numbers.GetBaseATK(nullptr)), defence = float(numbers.GetBaseDEF(nullptr));
  switch (target) {
    case HP_LOW: return -health;
    case HP_HIGH: return health;
    case ATK_HIGH: return attack;
    case ATK_LOW: return -attack;
    case DEF_HIGH: return defence;
    case DEF_LOW: return -defence;
    case ATK_SPEED_HIGH: return numbers.GetBaseATKSpeed();
    case ATK_SPEED_LOW: return -numbers.GetBaseATKSpeed();
    case MOVE_SPEED_HIGH: return numbers.GetMovingSpeed();
    case MOVE_SPEED_LOW: return -numbers.GetMovingSpeed();
    case ATK_ATK_SPEED_HIGH: return attack + numbers.GetBaseATKSpeed();
    case HP_DEF_HIGH: return float(numbers.GetBaseMaxHP()) + defence;
    default: return numbers.GetBaseCriticalRate();
  }
}

void revive(const GameObject& hero, const DefenceBuffScript& card) {
  hero->setActive(true);
  Command::send(hero, commands::Revival{.percent = card.buff1 ? card.buff1->Value : 0.f});
  battle::units()->removeBlueDie(hero);
}

void endBuff(const GameObject& hero, int id) {
  if (!hero) return;
  StageBuffHandler& buffs = *hero->get<StageBuffHandler>();
  const auto found = std::ranges::find(buffs.getActiveBuffs(), id, [](const auto& buff) { return buff->Script->ID; });
  if (found != buffs.getActiveBuffs().end()) buffs.removeActiveBuff(**found);
}

}  // namespace

GameObject DefenceManager::getBuffTarget(const DefenceBuffScript& card) {
  return useBuffTarget(card.target, battle::units() ? standing() : Units());
}

// If several heroes are equal, returns the first in the line-up.
GameObject DefenceManager::useBuffTarget(DefenceBuffScript::Target target, const Units& heroes) {
  if (target == LAST_DEATH) {
    const Ref<StageUnitController> units = findFirst<StageUnitController>();
    return units ? units->getBlueLastDie() : nullptr;
  }
  if (target <= ALL || target > CRITICAL_RATE_HIGH || heroes.empty()) return nullptr;
  return std::ranges::max(heroes, {}, [target](const GameObject& hero) { return claimOf(hero, target); });
}

void DefenceManager::selectCard(int index) {
  selectedIndex = index;
  const TableRow<DefenceBuffScript> card = index == BUFF_NONE_INDEX ? nullptr : warDefenceBuffSelect->cardAt(index);
  selectBuffId = card ? card->id : 0;
  selectBuffPoint = card ? card->point : 0;
  battle::hub()->stageEvent->Done();
  warDefenceBuffSelect->disable();
}

void DefenceManager::commandDefenceBuff(const commands::DefenceCard& chosen) {
  isRoundSetting = false;
  if (chosen.id == 0) return;
  if (const TableRow<DefenceBuffScript> card = DefenceBuffScript::GET(chosen.id)) useBuffCard(*card);
  selectedIndex = -1;
}

// Applies the card to the hero that it showed. A card from a replay wasn't shown, so its rule chooses the hero.
void DefenceManager::useBuffCard(const DefenceBuffScript& buff) {
  buffPoint -= buff.point;
  const bool wasShown = buff.target != LAST_DEATH && selectedIndex >= 0 && selectedIndex < BUFF_NONE_INDEX;
  const GameObject chosen = wasShown ? buffTargets[std::size_t(selectedIndex)] : getBuffTarget(buff);
  if (buff.target == ALL)
    for (const GameObject& hero : standing()) addBuff(hero, buff);
  else if (chosen && buff.target == LAST_DEATH)
    revive(chosen, buff);
  else if (chosen)
    addBuff(chosen, buff);
  setHeroDefenceBuff();
}

void DefenceManager::addBuff(const GameObject& hero, const DefenceBuffScript& buff) {
  for (const TableRow<BuffScript>& each : {buff.buff1, buff.buff2, buff.buff3}) {
    if (!each) continue;
    hero->get<StageBuffHandler>()->addActiveBuff(each->ID, nullptr);
    if (buff.type != DefenceBuffScript::ONCE) addBuffList.push_back({hero, each->ID, buff.type});
  }
}

void DefenceManager::removeBuff() {
  for (auto each = addBuffList.rbegin(); each != addBuffList.rend(); ++each)
    if (--each->remainRound < 1) endBuff(each->target, each->id);
  std::erase_if(addBuffList, [](const BuffDuration& each) { return each.remainRound < 1; });
  setHeroDefenceBuff();
}

void DefenceManager::setHeroDefenceBuff() {
  for (const GameObject& hero : standing()) hero->get<StageBuffHandler>()->checkExistDefenceBuff();
}
