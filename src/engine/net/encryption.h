// What the web library and the sockets have in common when they encrypt. For this folder alone.
#pragma once

#include <openssl/ssl.h>

#include <string>

namespace engine {

// For a std::unique_ptr to what a C library has made.
template <auto release>
struct Release {
  template <class Resource>
  void operator()(Resource* resource) const {
    release(resource);
  }
};

// The client's side of one connection, and how it judges who answers. It must outlive the handshake.
struct Judge {
  std::string host;          // who is asked
  std::string expected;      // the key that he must hold; empty: an authority must vouch for him
  std::string refused = {};  // the key of somebody else who has answered

  void watch(SSL_CTX* context);
};

// The server's side.
void holdKey(SSL_CTX* context, const std::string& privateKey);

}  // namespace engine
