// Where an address leads, as the library that makes the connections reads it.
#pragma once

#include <optional>
#include <string>

namespace engine::http {

struct Address {
  std::string scheme, host, path;  // "https", "game.example", "/"
  bool hasMore = false;            // a user, a query or a fragment

  // None for what is no address, or names no scheme.
  static std::optional<Address> read(const std::string& text);
};

}  // namespace engine::http
