#include "modes/war_island/conquest/conquest_script.h"

#include "core/tables/text_numbers.h"
#include "rules/conquest.h"
#include "rules/lineups.h"

namespace {
const TableFile<ConquestScript> file("conquest");
const TextNumber stages("conquestStages", ConquestScript::CONQUEST_STAGE_MAX);
}  // namespace

void ConquestScript::read(Cells& row) {
  row.read(id, 1, 999);
  row.read(stage_kind);
  row.text(name, "name");
  row.read(map_name, 32);
  row.read(map_face);
  row.read(buff, 0, 9999);
  row.read(random_buff);
  row.read(env_kind);
  for (std::size_t rank = 0; rank < STAGE_RANK.size(); ++rank) {
    env_value[rank] = 1;  // the weather has no effect
    row.read(env_value[rank], 0, 1);
  }
}

int ConquestScript::goal() const {
  constexpr int wholeBoss = 100;  // percent
  if (isPlain()) return lineup::members;
  return stage_kind == CONTROL ? 2 * conquest::strongholdRounds : wholeBoss;
}

int ConquestScript::enemyRank(int rank) const {
  const std::size_t place = std::size_t(rank);
  if (place >= STAGE_RANK.size()) return 0;
  switch (stage_kind) {
    case NORMAL:
    case RANDOM:
    case BOSS:
    case HIDDEN: return STAGE_RANK[place];
    case CONTROL: return DEFENCE_RANK[place];
    case NAMED: return SUMMON_RANK[place];
    default: return 0;
  }
}

int ConquestScript::bossId() const {
  if ((stage_kind == BOSS || stage_kind == HIDDEN) && !map_face.empty()) return map_face.front();
  return id == conquest::throne ? conquest::king : raidBoss::rubout;
}

int ConquestScript::GET_RANK(int id, int rank) {
  const TableRow<ConquestScript> stage = GET(id);
  return stage ? stage->enemyRank(rank) : 0;
}
