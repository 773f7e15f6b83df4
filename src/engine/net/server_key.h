// Who a server is, where no authority vouches for its name. It proves that it holds a private key, and 26 letters tell
// that key from all others: nobody can make a second one that has the same.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

namespace http {
struct Address;
}

// As it is written: in small letters, of which none looks like another. Whoever copies it by hand may mistake them.
std::optional<std::string> readServerKey(std::string_view text);

// For the client. Who answers at one of these places (http::Address::place) must hold that key; who answers anywhere
// else must have a certificate.
std::map<std::string, std::string>& expectedKeys();
std::string expectedKeyOf(const http::Address& server);  // empty: a certificate is wanted

// For the server: a private key, as a file holds it, and the letters of that one. Throws when the file is damaged.
std::string makePrivateKey();
std::string keyOf(const std::string& privateKey);

}  // namespace engine
