// What monsters say in battle, a line each.
#pragma once

#include "core/tables/table.h"

class StageDecGroupString : public Table<StageDecGroupString> {
 public:
  int id = 0;
  std::string dec;

  void read(Cells& row);
};
