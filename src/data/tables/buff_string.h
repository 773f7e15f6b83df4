// How a kind of buff is described: a row for each Unit::BUFF_KIND.
#pragma once

#include <string>

#include "core/tables/table.h"

class BuffString : public Table<BuffString> {
 public:
  int id = 0;             // the kind
  std::string parameter;  // its name
  // 0: it isn't a value that goes up or down, so the battle only tells its name. 1: more is good, and the value shows
  // without a unit, too. 2: less is good. 3: the same, and the value has no sign of its own.
  int output = 0;
  std::string type;  // the unit, like "%"; "0" for none

  // "Attack 12.5% (3s)"
  std::string BuffToString(float value, float timer, float value2) const;

  void read(Cells& row);
};
