// Table of frequently asked questions and their answers.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"

class FAQScript : public Table<FAQScript> {
 public:
  int id = 0;
  int kind = 0;           // number of the category, from 1, in the order of the table
  std::string kind_name;  // only needed for the first question of a category
  std::string title;
  std::string description;

  static std::vector<std::string> GET_KIND_NAMES();

  void read(Cells& row);
};
