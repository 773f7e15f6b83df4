// The room of a conquest's party, as the server sends it.
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/base/fields.h"

// Each list has one entry for each member.
struct PartyRoomData {
  int rank = 0;
  bool secret = false;
  std::string master;
  std::vector<std::string> nickname, clanname;
  std::vector<std::vector<int>> line_up, line_up_skin;
  std::vector<int> contribute;  // stars
  std::deque<bool> ready, connect;
  FIELDS(rank, secret, master, nickname, clanname, line_up, line_up_skin, contribute, ready, connect)

  bool isWhole() const;
};
