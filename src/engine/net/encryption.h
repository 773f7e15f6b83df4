// TLS settings of libcurl's connections, web sockets and HttpServer. Only engine/net and a benchmark include this.
#pragma once

#include <openssl/ssl.h>

#include <string>

namespace engine {

// Deleter for a std::unique_ptr to an object of a C library.
template <auto release>
struct Release {
  template <class Resource>
  void operator()(Resource* resource) const {
    release(resource);
  }
};

// Verifies the server that a client connects to, and proves to it that the client knows its key. Must outlive the
// handshake.
struct PeerVerifier {
  std::string host;        // without the port
  std::string key;         // as in server_key.h; empty: the server needs a valid certificate for the host
  std::string proof = {};  // sent in the ClientHello

  void attachTo(SSL_CTX* context);
};

// For a server: proves to clients that it holds the private key, and refuses those that don't know `key`, which is
// keyOf(privateKey). `key` must outlive the context.
void useServerKey(SSL_CTX* context, const std::string& privateKey, const std::string& key);

}  // namespace engine
