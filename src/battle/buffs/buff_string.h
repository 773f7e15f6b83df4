// How a kind of buff is described: a row for each Unit::BUFF_KIND.
#pragma once

#include <string>

#include "core/table.h"

class BuffString : public Table<BuffString> {
 public:
  int id = 0;             // the kind
  std::string parameter;  // its name
  int output = 0;         // 1: the value shows without a unit, too; 3: it is taken off
  std::string type;       // the unit, like "%"; "0" for none

  // "Attack 12.5% (3s)"
  std::string BuffToString(float value, float timer, float value2) const;

  void read(Cells& row);
};
