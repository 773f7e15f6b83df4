// Table of the weekly and monthly rankings.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"
#include "rules/rankings.h"

class WeeklyRewardScript : public Table<WeeklyRewardScript> {
 public:
  using CONTENT_KIND = ranking::Kind;
  using enum ranking::Kind;

  int id = 0;
  CONTENT_KIND kind = Normal;
  std::string name;
  std::string desc;
  int gold = 0;
  int chip = 0;

  // GET_LIST(kind) excludes discontinued rankings, which the table keeps so that old messages can name them.
  using Table::GET_LIST;
  static std::vector<TableRow<WeeklyRewardScript>> GET_LIST(int kind);
  static int GET_FIRST_ID(int kind);  // 0 if the kind has no ranking
  static bool IsRemoveID(int id);
  static int GET_FIRST_CONTENT_KIND() { return Normal; }
  static int GET_LAST_CONTENT_KIND() { return SUMMON; }

  void read(Cells& row);
};
