// A frame as a socket server sends it.
#pragma once

#include <optional>
#include <string>

#include "engine/base/fields.h"

struct WebSocketHandler {
  std::optional<std::string> H;  // the message's name
  std::optional<std::string> C;  // its fields, as JSON of their own; none after an error
  std::optional<std::string> E;  // the error's code
  FIELDS(H, C, E)

  // Hands it to its message. False, with a log line, when it names none or its fields can't be read.
  bool handle() const;
};
