// Turns a request to HttpServer into a web socket. Only engine/net includes this, because Boost's headers are slow to
// compile.
#pragma once

#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <memory>

#include "engine/net/stream.h"
#include "engine/net/web_socket.h"

namespace engine {

using UpgradeRequest = boost::beast::http::request<boost::beast::http::string_body>;

// onOpen is called once the opening handshake is done.
std::unique_ptr<WebSocket> acceptWebSocket(Stream stream, UpgradeRequest request);

}  // namespace engine
