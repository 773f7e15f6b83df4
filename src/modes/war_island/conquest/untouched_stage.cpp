#include "modes/war_island/conquest/untouched_stage.h"

#include <algorithm>

#include "core/base/id_list.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "rules/conquest.h"

namespace conquest {

namespace {

constexpr int lastMission = 6;
constexpr std::size_t hitPointEntries = 9;  // the core and eight parts

std::string fullHitPoints(int boss, int rank, const BossTables& tables) {
  const SummonScript* const row = tables.boss(boss);
  std::vector<int> all;
  for (const int id : row ? row->units() : std::vector{boss}) {
    const StageUnitScript* const unit = tables.unit(id);
    all.push_back(unit ? int(unit->GetSuperMonsterHPByRank(rank)) : 0);
  }
  all.resize(hitPointEntries);
  return joinIds(all);
}

}  // namespace

ConquestGameData::Stage untouchedStage(const ConquestScript& stage, int grade, const BossTables& tables) {
  const int boss = stage.bossId();
  return {.id = stage.id,
          .stage_lock = stage.id > reach,
          .mission = std::clamp(stage.id - 1, 1, lastMission),
          .buff = stage.buff,
          .named_id = boss,
          .named_hp = fullHitPoints(boss, stage.enemyRank(grade), tables)};
}

}  // namespace conquest
