#include "battle/loading/i_setting_manager.h"

#include "battle/commands/command.h"
#include "battle/flow/current_battle.h"
#include "battle/loading/placement_manager.h"
#include "battle/units/stage_unit_controller.h"
#include "core/base/mathfx.h"
#include "data/player/hero_data.h"
#include "engine/base/format.h"

using namespace engine;
using battle::hub;

namespace {

constexpr int centreRow = 4, centreColumn = 2;

TableRow<StageUnitScript> mapUnit(int id) {
  TableRow<StageUnitScript> row = StageUnitScript::GET(id);
  if (!row) logWarning(format("the map's unit {0} is unknown", id));
  return row;
}

std::string textOf(const LineupManager::Heroes& team) {
  return MapSettingManager::GetHeroInfoToString(MapSettingManager::GetHeroInfos(team));
}

}  // namespace

void ISettingManager::SettingRedTeam() { manager->LoadMapFile(GetMapFileName()); }

int ISettingManager::unitRank(const StageUnitScript& unit, int) const { return unit.hero_level; }

Sequence ISettingManager::LoadingActor(PlacementUnitData record, int nextWave) {
  co_await nextFrame();
  const TableRow<StageUnitScript> row = mapUnit(record.ID);
  if (!row) co_return;
  const auto hero = std::make_shared<HeroData>(record.ID, unitRank(*row, nextWave), 0);
  const Ref<PlacementManager> placement = hub()->placementmanager;
  const GameObject unit = row->kind == Unit::KIND::NPC ? placement->InitNPC(hero, record)
                                                       : placement->InitMobObject(record, nextWave, hero);
  if (!unit) co_return;

  co_await nextFrame();
  MapSettingManager::PreloadUnit(*hero, unit);

  co_await nextFrame();
  if (row->kind == Unit::KIND::BOSS) hub()->unitController->boss = unit;
  MapSettingManager::SetDialog(unit);
  onPlaced(*row, unit);
}

Sequence ISettingManager::LoadingInteraction(MapJsonManager::InteractionSpotLocationData spot, int id, int nextWave) {
  co_await nextFrame();
  const TableRow<StageUnitScript> row = mapUnit(id);
  if (!row) co_return;
  const auto hero = std::make_shared<HeroData>(id, interactionRank(*row), 0);
  const GameObject unit = hub()->placementmanager->InitInteraction(hero, Vec3(spot.PX, 0, spot.PZ), nextWave);
  if (!unit) co_return;

  co_await nextFrame();
  MapSettingManager::PreloadUnit(*hero, unit);
  co_await nextFrame();
}

Vec3 ISettingManager::GetHeroPosition(int gridId, bool, bool isCorrection) const {
  const Vec3 cell(centreRow - gridId / gridColumns, 0, gridId % gridColumns - centreColumn);
  const Vec3 room = isCorrection ? crossCorrection(gridId) : Vec3(0);
  return cell + Vec3(-room.z, 0, room.x);
}

Vec3 ISettingManager::crossCorrection(int gridId) {
  switch (gridId) {
    case 12: return {0, 0, -0.5f};
    case 20: return {-0.5f, 0, 0};
    case 24: return {0.5f, 0, 0};
    case 32: return {0, 0, 0.5f};
    default: return Vec3(0);
  }
}

void ISettingManager::sendTeams(const LineupManager::Heroes& blue, const LineupManager::Heroes& red) const {
  const GameObject sender = manager->object();
  Command::send(Command::HERO_INFO, sender, Command::commandBlueInfo, {textOf(blue)});
  if (red.empty())
    Command::send(Command::HERO_INFO, sender, Command::commandRedInfo);
  else
    Command::send(Command::HERO_INFO, sender, Command::commandRedInfo, {textOf(red)});
  Command::send(Command::HERO_INFO, sender, Command::commandCRC, {Mathfx::DATA_CRC});
}

void ISettingManager::tellAnalytics(FirebaseAnalytics::Category category, const LineupManager::Heroes& lineup) {
  for (const SharedRef<HeroData>& hero : lineup)
    FirebaseManager::Instance()->Analytics->SendBattleEvent(category, hero);
}

Sequence ISettingManager::sendLineup(LineupManager::KIND kind, bool completed,
                                     FirebaseAnalytics::Category category) const {
  const LineupManager::Heroes lineup = LineupManager::Instance()->GetLineup(kind, completed);
  sendTeams(lineup);
  tellAnalytics(category, lineup);
  co_await nextFrame();
}
