#include "rewards/weekly/weekly_reward_script.h"

namespace {
const TableFile<WeeklyRewardScript> file("weekly_reward", {.checksum = true});
}

void WeeklyRewardScript::read(Cells& row) {
  row.read(id, 0);
  row.read(kind);
  row.text(name, "name");
  row.text(desc, "desc");
  row.read(gold, 0);
  row.read(chip, 0);
}

std::vector<TableRow<WeeklyRewardScript>> WeeklyRewardScript::GET_LIST(int kind) {
  std::vector<TableRow<WeeklyRewardScript>> list;
  for (const TableRow<WeeklyRewardScript>& row : GET_LIST())
    if (row->kind == kind && !IsRemoveID(row->id)) list.push_back(row);
  return list;
}

int WeeklyRewardScript::GET_FIRST_ID(int kind) {
  const auto list = GET_LIST(kind);
  return list.empty() ? 0 : list.front()->id;
}

bool WeeklyRewardScript::IsRemoveID(int id) { return (152 <= id && id <= 154) || (202 <= id && id <= 209); }
