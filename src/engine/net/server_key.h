// The key by which clients know a server without a certificate from an authority: 26 letters and digits, a fingerprint
// of its public key. It stands behind the address that friends get, and only clients that know it can connect.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

namespace http {
struct Address;
}

// Returns the key in its normal form, without capitals and without letters that look like others; nullopt if the text
// is no key. Letters that are often mistaken, such as "O" for "0", are corrected.
std::optional<std::string> readServerKey(std::string_view text);

// For clients: the keys of servers, by http::Address::place. All other servers need a certificate.
std::map<std::string, std::string>& expectedKeys();
std::string expectedKeyOf(const http::Address& server);  // empty: the server needs a certificate

// For servers. makePrivateKey returns a new private key as PEM. keyOf returns the key by which clients know its server,
// and throws if the private key is damaged.
std::string makePrivateKey();
std::string keyOf(const std::string& privateKey);

}  // namespace engine
