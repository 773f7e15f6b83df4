#include "battle/interaction/interaction_effect.h"

#include <array>

#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/units/stage_unit_controller.h"

namespace {

using Kind = InteractionEffect::INTERACTION_KIND;
using Target = InteractionEffect::TARGET_KIND;

constexpr std::array tombStoneBuffs{7200, 7201, 7202, 7203};
constexpr std::array tombStomeTargetKinds{Target::OUR_TEAM, Target::OUR_TEAM, Target::OUR_TEAM, Target::OUR_TEAM};
constexpr int tombStoneAllClearBuff = 7204;
constexpr Target tombStoneAllClearBuffTargetKind = Target::SUPER_MONSTER;

bool isListed(Kind kind, int index) { return kind == Kind::TOMBSTONE && std::size_t(index) < tombStoneBuffs.size(); }

Units unitsOf(Target kind) {
  Units found;
  if (kind == Target::SUPER_MONSTER) found.push_back(battle::units()->GetSuperMonster());
  if (kind == Target::OUR_TEAM) battle::units()->GetBlueTeam(false, found);
  if (kind == Target::ENEMY) battle::units()->GetRedTeam(false, found);
  return found;
}

}  // namespace

int InteractionEffect::GetBuff(Kind kind, int index) {
  return isListed(kind, index) ? tombStoneBuffs[std::size_t(index)] : 0;
}

Target InteractionEffect::GetTargetKind(Kind kind, int index) {
  return isListed(kind, index) ? tombStomeTargetKinds[std::size_t(index)] : Target::NONE;
}

void InteractionEffect::SetRandomEffect(const GameObject& source, Kind kind, int index) {
  *this = {GetTargetKind(kind, index), GetBuff(kind, index), source};
}

void InteractionEffect::SetAllClearEffect(Kind kind) {
  if (kind == Kind::TOMBSTONE) *this = {tombStoneAllClearBuffTargetKind, tombStoneAllClearBuff, nullptr};
}

void InteractionEffect::AddBuffToTargetList() const {
  for (const GameObject& unit : unitsOf(target_kind))
    if (unit) unit->get<StageBuffHandler>()->addActiveBuff(buffID, interactionObj, false, false, true);
}
