#include "battle/units/stage_unit_controller.h"

#include <algorithm>
#include <cmath>

#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/stage_unit_status.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(StageUnitController)

namespace {

using Team = StageUnitController::Team;

constexpr float sameSpot = 0.5f;  // maximum distance in x and in z

int currentWave() { return battle::play() ? battle::play()->wave() : 0; }

template <class Test>
void collect(const Team& team, Units& found, const Test& test) {
  for (const BattleUnit& each : team)
    if (test(each)) found.push_back(each.unit);
}

template <class Test>
GameObject first(const Team& team, const Test& test) {
  const auto found = std::ranges::find_if(team, [&](const BattleUnit& each) { return each.unit && test(each); });
  return found == team.end() ? nullptr : found->unit;
}

void addActive(const Team& team, bool isIncludeSummon, Units& found) {
  collect(team, found, [&](const BattleUnit& each) { return (isIncludeSummon || !each.IsSummon) && each.IsActive(); });
}

// Includes units that are being revived, because they get their buffs before their hit points.
void addLiving(const Team& team, bool isIncludeSummon, Units& found) {
  collect(team, found, [&](const BattleUnit& each) { return (isIncludeSummon || !each.IsSummon) && !each.IsEnd(); });
}

auto isTargetOf(const GameObject& attacker, bool isIncludeSummon, bool isIncludeHide) {
  return [=, wave = currentWave()](const BattleUnit& each) {
    return (isIncludeSummon || !each.IsSummon) && !Unit::isObject(each.Kind) &&
           each.IsTargetOK(attacker, wave, isIncludeHide);
  };
}

// Lists only the units that are alive in the current section.
template <class Test>
void listInSection(const Team& team, Units& found, const Test& test) {
  found.clear();
  collect(team, found, [&, wave = currentWave()](const BattleUnit& each) {
    return test(each) && !each.IsDie() && each.IsInSection(wave);
  });
}

auto isBossOf(int wave) {
  return
      [wave](const BattleUnit& each) { return each.Kind == Unit::KIND::BOSS && !each.IsDie() && each.IsInWave(wave); };
}

auto isRecordOf(const GameObject& go) {
  return [go](const BattleUnit& each) { return go && each.unit == go; };
}

bool shareSpot(const SceneObject& a, const SceneObject& b) {
  const Vec3 apart = a.localPosition() - b.localPosition();
  return std::abs(apart.x) < sameSpot && std::abs(apart.z) < sameSpot;
}

const StageUnitScript* rowOf(const GameObject& go) {
  const Ref<StageUnitStatus> status = go ? go->get<StageUnitStatus>() : nullptr;
  return status ? status->getUnit() : nullptr;
}

}  // namespace

void StageUnitController::AddBlueTeam(const GameObject& go, bool isSummon, bool isLinkUnit, int wave) {
  blueTeam.emplace_back().Init(go, isSummon, isLinkUnit, wave);
}

void StageUnitController::AddRedTeam(const GameObject& go, bool isSummon, bool isLinkUnit, int wave) {
  redTeam.emplace_back().Init(go, isSummon, isLinkUnit, wave);
}

void StageUnitController::RemoveDieUnit(const GameObject& go) {
  if (!go || std::erase_if(blueTeam, isRecordOf(go)) > 0) return;
  const BattleUnit* record = FindBattleUnit(go);
  if (record && record->Kind == Unit::KIND::SUPERMONSTER)
    if (const Ref<SuperMonsterController> body = go->get<SuperMonsterController>())
      for (const GameObject& part : body->subParts) RemoveDieUnit(part);
  std::erase_if(redTeam, isRecordOf(go));
}

void StageUnitController::addBlueDie(const GameObject& go) {
  if (IsBlueTeam(go, false)) blueDie.push_back(go);
}

void StageUnitController::removeBlueDie(const GameObject& go) { std::erase(blueDie, go); }

void StageUnitController::GetBlueTeam(bool isIncludeSummon, Units& found) const {
  addActive(blueTeam, isIncludeSummon, found);
}

void StageUnitController::GetRedTeam(bool isIncludeSummon, Units& found) const {
  addActive(redTeam, isIncludeSummon, found);
}

Units& StageUnitController::getAll(bool isIncludeSummon, Units& found) const {
  GetBlueTeam(isIncludeSummon, found);
  GetRedTeam(isIncludeSummon, found);
  return found;
}

void StageUnitController::GetBlueTeamPassiveTarget(bool isIncludeSummon, Units& found) const {
  addLiving(blueTeam, isIncludeSummon, found);
}

void StageUnitController::GetRedTeamPassiveTarget(bool isIncludeSummon, Units& found) const {
  addLiving(redTeam, isIncludeSummon, found);
}

void StageUnitController::GetBlueTeamTarget(const GameObject& attacker, bool isIncludeSummon, bool isIncludeHide,
                                            Units& found) const {
  collect(blueTeam, found, isTargetOf(attacker, isIncludeSummon, isIncludeHide));
}

void StageUnitController::GetRedTeamTarget(const GameObject& attacker, bool isIncludeSummon, bool isIncludeHide,
                                           Units& found) const {
  collect(redTeam, found, isTargetOf(attacker, isIncludeSummon, isIncludeHide));
}

void StageUnitController::GetRedTeamWaveStart(Units& found) const {
  collect(redTeam, found, [wave = currentWave()](const BattleUnit& each) { return each.unit && each.IsInWave(wave); });
}

void StageUnitController::getNextMobs(Units& found) const {
  collect(redTeam, found,
          [wave = currentWave()](const BattleUnit& each) { return !each.IsDie() && each.IsInWave(wave); });
}

Units& StageUnitController::getInvisibleMobs(Units& found, bool isOnlyPreloading) const {
  const int wave = currentWave() + (isOnlyPreloading ? 1 : 0);
  const bool withBosses = battleMode().isDefence;  // in other modes, bosses have an entrance of their own
  const auto isDue = [wave](const BattleUnit& each) { return !each.IsDie() && each.IsInWave(wave); };
  found.clear();
  collect(redTeam, found, [&](const BattleUnit& each) {
    return isDue(each) && (!isOnlyPreloading || each.IsPreLoadingMob()) &&
           (withBosses || each.Kind != Unit::KIND::BOSS);
  });
  if (!isOnlyPreloading)
    collect(blueTeam, found, [&](const BattleUnit& each) { return each.IsMobItem && isDue(each); });
  return found;
}

void StageUnitController::getAllInCameraOut(Units& found) const {
  if (!battle::play()) return;
  const auto isOnStage = [wave = currentWave()](const BattleUnit& each) {
    return each.IsActive() && each.IsInSection(wave) && !Unit::isObject(each.Kind);
  };
  found.clear();
  collect(blueTeam, found, [&](const BattleUnit& each) { return !each.IsSummon && isOnStage(each); });
  collect(redTeam, found, [&](const BattleUnit& each) { return isOnStage(each) && (each.IsStart() || each.IsSummon); });
}

void StageUnitController::GetLineOutMobs(Units& found) const {
  listInSection(redTeam, found, [](const BattleUnit& each) { return each.IsLineOut && each.IsMob(); });
}

void StageUnitController::GetAutoSkillMobs(Units& found) const {
  listInSection(redTeam, found, [](const BattleUnit& each) { return each.IsAutoSkill; });
}

void StageUnitController::GetRemainObjects(Units& found) const {
  listInSection(redTeam, found,
                [](const BattleUnit& each) { return each.IsAutoSkill || Unit::isObjectDestroyKind(each.Kind); });
}

Units& StageUnitController::GetMoveUnits(Units& found) const {
  found.clear();
  collect(blueTeam, found, [](const BattleUnit& each) {
    return each.IsActive() && !each.IsEnd() && each.IsMoveable() && !each.IsLinkUnit;
  });
  return found;
}

const Units& StageUnitController::getTargetBoxs(const GameObject& go) {
  const StageAIHandler* ai = StageAIHandler::of(go);
  listInSection(ai && ai->IsRedTeam() ? blueTeam : redTeam, list, [&](const BattleUnit& each) {
    return Unit::isObjectDestroyKind(each.Kind) && each.IsActive() && each.IsTargetParts() && !each.IsDontTarget(go);
  });
  return list;
}

bool StageUnitController::isExistBoss() const {
  const bool isScrolling = battle::play() && battle::play()->isScroll;
  return std::ranges::any_of(redTeam, isBossOf(currentWave() + (isScrolling ? 1 : 0)));
}

bool StageUnitController::getBossCount() const { return std::ranges::any_of(redTeam, isBossOf(currentWave())); }

void StageUnitController::setActiveBoss() const {
  Units bosses;
  collect(redTeam, bosses, isBossOf(currentWave()));
  for (const GameObject& each : bosses) each->setActive(true);
}

bool StageUnitController::getMobsExceptObjCount() const {
  const auto isFighting = [wave = currentWave()](const BattleUnit& each) {
    return each.IsMob() && !each.IsLineOut && !each.IsSummon && each.IsInSection(wave) && !each.IsEnd();
  };
  return std::ranges::any_of(redTeam, isFighting) || getBossCount();
}

bool StageUnitController::IsExistSupplyBox() const {
  return std::ranges::any_of(redTeam, [](const BattleUnit& each) {
    return each.Script->drop_buff == StageUnitScript::SUPPLY_BOX_DROP_BUFF_ID && each.IsActive();
  });
}

bool StageUnitController::IsBlueTeamAllDeath() const { return std::ranges::all_of(blueTeam, &BattleUnit::IsEnd); }

bool StageUnitController::IsRedTeamAllDeath() const {
  const bool byWaves = battleMode().isDefence;
  return std::ranges::all_of(redTeam, [&, wave = currentWave()](const BattleUnit& each) {
    return (byWaves && each.waveNo > wave + 1) || Unit::isObjectDestroyKind(each.Kind) || each.IsLineOut ||
           each.IsEnd();
  });
}

GameObject StageUnitController::GetLinkUnit() const {
  return first(blueTeam, [](const BattleUnit& each) { return each.IsLinkUnit; });
}

GameObject StageUnitController::GetSuperMonster() const {
  return first(redTeam, [](const BattleUnit& each) { return each.Kind == Unit::KIND::SUPERMONSTER; });
}

GameObject StageUnitController::findUnit(int unitId) const {
  for (const Team* team : {&blueTeam, &redTeam})
    if (const GameObject go = first(*team, [&](const BattleUnit& each) { return each.Script->id == unitId; }))
      return go;
  for (const GameObject& go : others)
    if (const StageUnitScript* row = rowOf(go); row && row->id == unitId) return go;
  return {};
}

BattleUnit* StageUnitController::FindBattleUnit(const GameObject& go) {
  for (Team* team : {&blueTeam, &redTeam})
    if (const auto record = std::ranges::find_if(*team, isRecordOf(go)); record != team->end()) return &*record;
  return nullptr;
}

bool StageUnitController::IsBlueTeam(const GameObject& go, bool includeNPC) const {
  const auto record = std::ranges::find_if(blueTeam, isRecordOf(go));
  return record != blueTeam.end() && (includeNPC || !record->IsLinkUnit);
}

bool StageUnitController::IsRedTeam(const GameObject& go) const { return std::ranges::any_of(redTeam, isRecordOf(go)); }

void StageUnitController::AddFence(const GameObject& go, int groupId) {
  FenceSet& group = fenceSets[groupId];
  if (const StageUnitScript* row = rowOf(go); row && row->kind == Unit::KIND::OBJECT_DESTROY)
    group.fence = go;
  else
    group.mobs.push_back(go);
}

GameObject StageUnitController::GetFence(const GameObject& mob) const {
  for (const auto& [id, group] : fenceSets)
    if (std::ranges::find(group.mobs, mob) != group.mobs.end()) return group.fence;
  return {};
}

bool StageUnitController::IsSpecialMoveTool(const GameObject& go) const {
  return bool(first(redTeam, [&](const BattleUnit& each) { return shareSpot(*each.unit, *go); }));
}

GameObject StageUnitController::GetSpecialMoveTool(const GameObject& go) const {
  const auto tool = std::ranges::find_if(others, [&](const GameObject& each) { return each && shareSpot(*each, *go); });
  return tool == others.end() ? nullptr : *tool;
}
