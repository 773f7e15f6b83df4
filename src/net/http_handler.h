// The base of every request's class, which is also the record of its reply.
#pragma once

#include <optional>
#include <string>

#include "engine/base/fields.h"

struct HttpHandler {
  std::optional<std::string> E;  // what went wrong; none or "0" when all is well
  FIELDS(E)

  bool IsSucceed() const { return !E || *E == "0"; }
};
