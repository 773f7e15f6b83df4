// Lines that monsters say in battle.
#pragma once

#include "core/tables/table.h"

class StageDecGroupString : public Table<StageDecGroupString> {
 public:
  int id = 0;
  std::string dec;

  void read(Cells& row);
};
