// Where an address leads, as the library that makes the connections reads it. Whatever address a server names is read
// here before anything goes there.
#pragma once

#include <optional>
#include <string>

namespace engine::http {

struct Address {
  std::string scheme, host, port;  // "https", "game.example", "443": in small letters, and never empty
  std::string path, query;         // "/", and what stands behind a "?"

  std::string place() const { return host + ":" + port; }
  std::string bareHost() const;  // without the brackets of a number
  bool isThisMachine() const;
  // Whether both lead to one server. The names of this machine don't: behind each another one may listen at that port.
  bool isSameServer(const Address& other) const {
    return scheme == other.scheme && host == other.host && port == other.port;
  }
  // Whether the server that is asked there can mean itself by this address. It doesn't know under which name, at which
  // port and how encrypted a web server that stands before it is reached.
  bool isItself(const Address& asked) const;
  // Tells servers apart, however their addresses are spelled: "game.example", "localhost:8088".
  std::string server() const;

  // None for what is no address, names no scheme, or holds a user, a fragment, a blank or a line break.
  static std::optional<Address> read(const std::string& text);
};

// The hosts that lead to this machine, as the web library wants them.
inline constexpr const char* thisMachine = "localhost,127.0.0.0/8,::1,0.0.0.0";

}  // namespace engine::http
