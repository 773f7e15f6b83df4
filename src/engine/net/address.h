// Parses URLs as libcurl does. The client uses this to check the addresses that a server names before it connects.
#pragma once

#include <optional>
#include <string>

namespace engine::http {

struct Address {
  std::string scheme, host, port;  // "https", "game.example", "443": lower case, never empty
  std::string path, query;         // "/", and the text behind "?"

  std::string place() const { return host + ":" + port; }
  std::string bareHost() const;  // without the brackets of an IPv6 address
  bool isThisMachine() const;
  // "localhost" and "127.0.0.1" count as different servers, because a different program can listen on each.
  bool isSameServer(const Address& other) const {
    return scheme == other.scheme && host == other.host && port == other.port;
  }
  // Whether a server that was reached by `asked` means itself by this address. Behind a reverse proxy it doesn't know
  // the name, port and encryption by which clients reach it.
  bool isItself(const Address& asked) const;
  // Identifies the server, however its address is spelled: "game.example", "localhost:8088".
  std::string server() const;

  // Parses an address. Returns nullopt if the text is no URL with a scheme and a host, or contains "@", "#", a space,
  // a control character or a letter outside ASCII.
  static std::optional<Address> read(const std::string& text);
};

// All hosts of this machine, in the form of CURLOPT_NOPROXY.
inline constexpr const char* thisMachine = "localhost,127.0.0.0/8,::1,0.0.0.0";

}  // namespace engine::http
