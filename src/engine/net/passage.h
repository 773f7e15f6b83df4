// What becomes of a request on a bad line, for whoever wants to play on one.
#pragma once

#include <functional>
#include <string>

namespace engine::http {

struct Passage {
  bool isHeard = true;                // else it never gets to the server
  std::string error = {}, body = {};  // one of them takes the place of the server's reply
  // When the reply comes. Meanwhile nothing is thought to be under way.
  std::function<bool()> isDue = {};
};

// Asked for each new request. None: all is well.
void setPassage(std::function<Passage(const std::string& address)> passage);

}  // namespace engine::http
