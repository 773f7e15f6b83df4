/*
 * Fills a stage from its row; the cells come in a fixed order, so the reads below must keep the
 * order of the columns.
 */
#include "data/stage_data_script.h"

namespace {
const TableFile<StageDataScript> file("stage_data", {.checksum = true});
}

void StageDataScript::read(Cells& row) {
  row.read(ID, 0);
  row.text(Name, "name");
  row.text(Tip, "tip");
  row.read(BossName, 0, 9999);
  row.text(BossDesc, "boss_desc");
  row.read(Hero, 0, 9999);
  row.read(HeroID);
  for (std::string& ranks : ChallengeValue) row.read(ranks, 32);
  row.read(Kind);
  row.read(LinkUnit);
  row.read(SubStageCount, 0);
  row.read(Env);
  // Nine cells for levels 1 to 9, so index 0 belongs to level 1, unlike in ChallengeValue.
  for (float& value : EnvValue) row.read(value, 0);
}
