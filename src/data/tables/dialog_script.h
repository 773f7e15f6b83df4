// What the monsters of a group say during a battle, and how often.
#pragma once

#include <vector>

#include "core/tables/table.h"

class DialogScript : public Table<DialogScript> {
 public:
  int id = 0;
  int term = 0;              // seconds between chances to speak
  int rate = 0;              // percentage of these chances that are used
  std::vector<int> dialogs;  // ids of lines in StageDecGroupString

  void read(Cells& row);
};
