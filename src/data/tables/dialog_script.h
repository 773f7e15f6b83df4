// How often the monsters of a group speak, and what.
#pragma once

#include <vector>

#include "core/tables/table.h"

class DialogScript : public Table<DialogScript> {
 public:
  int id = 0;
  int term = 0;              // seconds from one chance to speak to the next
  int rate = 0;              // percent: how often such a chance is taken
  std::vector<int> dialogs;  // lines of StageDecGroupString

  void read(Cells& row);
};
