// Table of phrases for reviews.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"

class ReviewMacroScript : public Table<ReviewMacroScript> {
 public:
  enum Kind : int { Hero = 1, Lineup = 2 };  // what is reviewed
  enum MacroKind : int { Good = 1, Bad = 2 };

  int id = 0;
  Kind kind = Hero;
  MacroKind macro_kind = Good;
  std::string desc;

  static std::vector<std::string> GET_DESC_LIST(Kind kind, MacroKind macro_kind);

  void read(Cells& row);
};
