#include "modes/war_island/defence/defence_factory_manager.h"

#include <algorithm>
#include <cmath>

#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/fx/game_time_manager.h"
#include "core/base/mathfx.h"
#include "data/tables/stage_unit_script.h"
#include "modes/war_island/defence/defence_camera_manager.h"
#include "modes/war_island/defence/defence_manager.h"
#include "modes/war_island/defence/defence_play_controller.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "rules/defence.h"

using namespace engine;
using Spot = MapJsonManager::RespawnLocationData;
using Spots = std::vector<Spot>;

namespace {

constexpr int walksIn = 1, startDistance = 4;

Spots getRespawnLocation(Spots spots) {
  std::erase_if(spots, [](const Spot& spot) { return spot.C; });
  Mathfx::Shuffle(spots);
  if (spots.empty()) spots.emplace_back();
  return spots;
}

Spot getBossRespawnLocation(const Spots& spots) {
  const auto found = std::ranges::find(spots, true, &Spot::C);
  return found == spots.end() ? Spot() : *found;
}

bool isBoss(int id) {
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(id);
  return unit && unit->kind == Unit::KIND::BOSS;
}

// Whether the round's clock stands still: between two rounds, but not while the last enemies are awaited.
bool isClockHeld() {
  const DefenceManager& defence = *DefenceManager::Instance();
  return defence.isRoundTimePause || (defence.isStop && !defence.isRedTeamDieWait);
}

float headingToCentre(const Spot& spot) { return std::atan2(-spot.PX, -spot.PZ) * 180 / pi; }

}  // namespace

void DefenceFactoryManager::Init(const GameObject& parent) {
  wire(parent, DefenceCameraManager::classInfo(), StageHeroManager::classInfo());
  ResourceManager->SetDefencePopup();
  GameTimeManager& clock = *ResourceManager->gameTimeManager;
  clock.UpdateTimeEvent.add([&clock] {
    if (isClockHeld()) return;
    clock.UpdateTimeforDefence();
    clock.UpdateTimeforDefenceRound();
  });
  clock.SetTimeLimit(0);
}

std::unique_ptr<ISettingManager> DefenceFactoryManager::makeSetUp() const {
  return std::make_unique<DefenceSettingManager>();
}

void DefenceSettingManager::Init(const Ref<MapSettingManager>& setUp) {
  ISettingManager::Init(setUp);
  battle::hub()->setArenaSize(Vec2(DefencePlayController::arenaRadius));
}

Sequence DefenceSettingManager::Loading() {
  return sendLineup(LineupManager::DEFENCE, true, FirebaseAnalytics::Category::Defence);
}

// Ignores units that the map places, because the server checks battles by the table "defence_wave".
void DefenceSettingManager::SettingRedTeam() {
  ISettingManager::SettingRedTeam();
  if (manager->save.P.empty()) return;
  logWarning("the defence's map places units, which stay away: who comes stands in the table defence_wave");
  manager->save.P.clear();
}

void DefenceSettingManager::PreadingEventActor() {
  DefenceManager::PreadingEventActor(DefenceManager::calculationRound(DefenceManager::Instance()->wave));
}

void DefenceSettingManager::AddPlayController(const GameObject& parent) { parent->add<DefencePlayController>(); }

int DefenceSettingManager::startWave() const {
  return DefenceManager::calculationWave(DefenceManager::Instance()->round);
}

bool DefenceSettingManager::IsSetPlaceEnd(int count) const { return DefenceManager::isLastWave(count); }

int DefenceSettingManager::tableRound(int wave) const { return DefenceManager::calculationRound(wave); }

int DefenceSettingManager::unitRank(const StageUnitScript&, int wave) const {
  return defence::rankOfRound(DefenceManager::calculationRound(wave));
}

std::vector<int> DefenceSettingManager::getDefenceUnitId(int wave) const {
  if (wave < 1) return {};
  const int round = tableRound(wave);
  return DefenceWaveScript::GET_ROUND(round, round % 10 == 0 ? 1 : DefenceManager::placeInRound(wave));
}

ISettingManager::Placements DefenceSettingManager::GetDoDataList(const Placements&, int wave) {
  return getDefenceDoData(manager->save, getDefenceUnitId(wave), wave);
}

ISettingManager::Placements DefenceSettingManager::getDefenceDoData(const MapJsonManager::SaveFileClass& map,
                                                                    const std::vector<int>& ids, int wave) {
  const Spots spots = getRespawnLocation(map.RL);
  std::size_t taken = 0;
  Placements records;
  for (const int id : ids) {
    const Spot spot = isBoss(id) ? getBossRespawnLocation(map.RL) : spots[taken++ % spots.size()];
    records.push_back({.ID = id,
                       .S = 1,
                       .PX = spot.PX,
                       .PZ = spot.PZ,
                       .RY = headingToCentre(spot),
                       .DK = walksIn,
                       .DD = startDistance,
                       .WN = wave - 1});
  }
  return records;
}
