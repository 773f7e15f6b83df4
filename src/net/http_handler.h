// The fields that every reply of the game server can have, and its handlers. A request's class is the record of its
// reply as well; server_request.h shows how one is declared.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/base/fields.h"

struct HttpHandler {
  std::optional<std::string> E;                 // the error's code; missing or "0" after a success
  std::optional<std::string> D;                 // details of the error
  std::optional<std::vector<std::string>> S;    // title of a message by the server's operators, in each language
  std::optional<std::vector<std::string>> CON;  // text of that message
  FIELDS(E, D, S, CON)

  virtual ~HttpHandler() = default;
  bool IsSucceed() const { return !E || *E == "0"; }

  // Succeed or Failed runs before the caller's callback.
  virtual void Succeed() = 0;
  virtual void Failed() {}
};

// Thrown by Succeed, before it has changed anything, if the reply can't be used. The player is shown the same as after
// any other broken reply.
struct UnreadableReply : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Throws UnreadableReply unless `holds`. Everything in a reply is checked before any of it is applied.
inline void expect(bool holds, const char* otherwise) {
  if (!holds) throw UnreadableReply(otherwise);
}

// Whether each of the other lists has an entry for every entry of the first.
template <class First, class... Others>
bool areParallel(const First& first, const Others&... others) {
  return ((others.size() >= first.size()) && ...);
}
