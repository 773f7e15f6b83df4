// Phrases that are sent with one tap. Only their ids travel: everyone reads them in their own language.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"

class MacroScript : public Table<MacroScript> {
 public:
  enum Kind : int { Public = 1, Clan = 2, Conquest = 3, Competition = 4 };

  int id = 0;
  Kind kind = Public;
  std::string name;  // on the button
  std::string desc;  // in the chat

  // What can be said there: the public phrases and its own.
  using Table::GET_LIST;
  static std::vector<TableRow<MacroScript>> GET_LIST(Kind kind);

  // A phrase travels as the text of its id. Throws UnreadableReply if there is none.
  static int sentId(const std::string& msg);

  void read(Cells& row);
};
