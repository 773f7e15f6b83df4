// Phrases that players can send with one tap. Only their ids are sent: everyone reads them in their own language.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"

class MacroScript : public Table<MacroScript> {
 public:
  enum Kind : int { Public = 1, Clan = 2, Conquest = 3, Competition = 4 };

  int id = 0;
  Kind kind = Public;
  std::string name;  // label of the button
  std::string desc;  // text in the chat

  // The phrases for a chat: the public ones, and those of its kind.
  using Table::GET_LIST;
  static std::vector<TableRow<MacroScript>> GET_LIST(Kind kind);

  // Parses the id of a phrase that was sent. Throws UnreadableReply if there is no such phrase.
  static int sentId(const std::string& msg);

  void read(Cells& row);
};
