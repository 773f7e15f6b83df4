// How HttpServer turns a request into a web socket. For this folder alone: Boost's headers are slow to compile.
#pragma once

#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <memory>

#include "engine/net/stream.h"
#include "engine/net/web_socket.h"

namespace engine {

using UpgradeRequest = boost::beast::http::request<boost::beast::http::string_body>;

// Its onOpen is called when the other end has been answered.
std::unique_ptr<WebSocket> acceptWebSocket(Stream stream, UpgradeRequest request);

}  // namespace engine
