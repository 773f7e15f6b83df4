// What players often ask, and the answers.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"

class FAQScript : public Table<FAQScript> {
 public:
  int id = 0;
  int kind = 0;           // numbered from 1 on, in the order of the table
  std::string kind_name;  // the first question of a kind has it, others needn't
  std::string title;
  std::string description;

  static std::vector<std::string> GET_KIND_NAMES();

  void read(Cells& row);
};
