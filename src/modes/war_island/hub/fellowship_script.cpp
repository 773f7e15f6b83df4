/*
 * Reads the experience per level and sums it up, so that progress can be found from total
 * experience.
 */
#include "modes/war_island/hub/fellowship_script.h"

#include <algorithm>
#include <cstdint>

namespace {
const TableFile<FellowshipScript> file("fellowship");
}

void FellowshipScript::read(Cells& row) {
  row.read(level, 0, 999);
  row.read(exp, 0, 1'000'000);
  if (level == 0) throw TableError("level 0 is there from the beginning");
}

void FellowshipScript::rowsRead() {
  LevelExpSum = {{0, 0}};
  int sum = 0;
  for (const TableRow<FellowshipScript>& row : GET_LIST()) LevelExpSum[row->level] = sum += row->exp;
}

int FellowshipScript::GetExpRatio(int level, int exp) {
  // The highest level uses the step before it, as none follows.
  const auto from = LevelExpSum.find(std::min(level, LEVEL_MAX - 1));
  if (from == LevelExpSum.end() || std::next(from) == LevelExpSum.end()) return 0;
  // With totals of 100 and 300, level 1 and 150 experience give 25.
  const std::int64_t gained = exp - from->second, needed = std::next(from)->second - from->second;
  return needed > 0 ? int(gained * 100 / needed) : 100;
}
