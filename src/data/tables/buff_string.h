// Descriptions of buffs: one row for each Unit::BUFF_KIND.
#pragma once

#include <string>

#include "core/tables/table.h"

class BuffString : public Table<BuffString> {
 public:
  int id = 0;             // a Unit::BUFF_KIND
  std::string parameter;  // name of this kind of buff
  // 0: not a value that rises or falls, so a battle announces only the name. 1: higher is better, and the value is
  // shown even without a unit. 2: lower is better. 3: the amount of a reduction, shown with a minus sign.
  int output = 0;
  std::string type;  // unit of the value, like "%"; "0": none

  // Returns "Attack 12.5% (3s)".
  std::string BuffToString(float value, float timer, float value2) const;

  void read(Cells& row);
};
