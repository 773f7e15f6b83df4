#include "server/foes.h"

#include <numeric>

#include "battle/loading/map_json_manager.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/log.h"
#include "engine/data/assets.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "rules/conquest.h"
#include "server/game_server.h"

Foes foesInRound(const GameTables& tables, int round) {
  Foes foes;
  for (const DefenceWaveScript& wave : tables.waves) {
    if (wave.round != round || wave.wave_kind > DefenceWaveScript::WAVE3) continue;
    for (const int id : wave.unit)
      if (tables.units.find(id)) ++foes[id];
  }
  return foes;
}

Foes foesOfStronghold(const GameTables& tables, int rounds) {
  Foes foes;
  for (int round = 1; round <= rounds; ++round)
    for (const auto& [unit, count] : foesInRound(tables, conquest::skippedRounds + round)) foes[unit] += count;
  return foes;
}

Foes foesOn(const GameServer& game, const std::string& map) {
  const auto mustFall = [](const StageUnitScript& unit, const PlacementUnitData& placement) {
    return !Unit::isObject(unit.kind) && unit.kind != Unit::KIND::NPC && !placement.LO &&
           EntranceKind(placement.DK) != EntranceKind::MOB_ITEM;
  };
  Foes foes;
  const std::optional<std::string> file = game.battleFiles->read("map/" + map + ".json");
  if (!file) return engine::logWarning("the server finds no map " + map), foes;
  for (const PlacementUnitData& placement : MapJsonManager::GetSaveJsonToObject(*file).P)
    if (const StageUnitScript* const unit = game.tables.units.find(placement.ID); unit && mustFall(*unit, placement))
      ++foes[placement.ID];
  return foes;
}

int countOf(const Foes& foes) {
  return std::accumulate(foes.begin(), foes.end(), 0, [](int sum, const auto& kind) { return sum + kind.second; });
}
