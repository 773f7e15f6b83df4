// What every reply of the game server may hold, and what the client does with it. A request's class is the record of
// its reply as well; server_request.h shows how one is declared.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/base/fields.h"

struct HttpHandler {
  std::optional<std::string> E;                 // what went wrong; none or "0" when all is well
  std::optional<std::string> D;                 // more about it
  std::optional<std::vector<std::string>> S;    // the title of what the operators have to say, in each language
  std::optional<std::vector<std::string>> CON;  // and its text
  FIELDS(E, D, S, CON)

  virtual ~HttpHandler() = default;
  bool IsSucceed() const { return !E || *E == "0"; }

  // Whether an empty reply is valid, because nothing reads the fields.
  virtual bool isReceipt() const { return false; }

  // One of them runs before the caller's callback.
  virtual void Succeed() = 0;
  virtual void Failed() {}
};

// Thrown by Succeed, before it has changed anything, if the reply's encrypted part can't be read. It is shown like any
// other broken reply.
struct UnreadableReply : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A reply is checked before anything of it is applied.
inline void expect(bool holds, const char* otherwise) {
  if (!holds) throw UnreadableReply(otherwise);
}

// Whether each of the other lists has an entry for every entry of the first.
template <class First, class... Others>
bool areParallel(const First& first, const Others&... others) {
  return ((others.size() >= first.size()) && ...);
}
