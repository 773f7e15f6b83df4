#include "tour/boss_damage.h"

#include <algorithm>

#include "data/tables/summon_script.h"
#include "server/battle_report.h"
#include "server/game_tables.h"

BossFight::HitPoints bossDamage(const RunningConquest& game, const std::string& fighter, const BattleReport& report,
                                const GameTables& tables) {
  const int stage = game.stageOf(fighter), id = game.stage(stage).named_id;
  const BossFight* const boss = game.bossAt(stage);
  if (!boss) return {};
  const SummonScript* const row = tables.summons.find(id);
  const std::vector<int> units = row ? row->units() : std::vector{id};
  const BossFight::HitPoints& whole = boss->whole();
  const BossFight::HitPoints left = boss->left();
  BossFight::HitPoints struck = boss->struckBy(fighter);
  const bool stands = !report.fallen.contains(id);  // otherwise its parts have fallen with it
  std::int64_t wounds = stands ? report.woundsOf(id) : 0;
  for (std::size_t part = 1; part < std::min(units.size(), whole.size()); ++part) {
    const bool hasFallen = stands && report.fallen.contains(units[part]);
    if (hasFallen) wounds -= whole[part];  // the log contains what the boss itself has lost by that
    const std::int64_t worn = std::min<std::int64_t>(report.woundsOf(units[part]), whole[part]);
    struck[part] = std::max({struck[part], int(worn), hasFallen ? struck[part] + left[part] : 0});
  }
  struck.front() = std::max(struck.front(), int(std::min<std::int64_t>(wounds, whole.front())));
  return struck;
}
