#include "engine/net/http_server.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/v6_only.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/span_body.hpp>
#include <boost/beast/http/write.hpp>
#include <boost/beast/websocket/rfc6455.hpp>
#include <cstdint>
#include <map>

#include "engine/base/log.h"
#include "engine/net/accept_web_socket.h"
#include "engine/net/connection_limiter.h"
#include "engine/net/encryption.h"
#include "engine/net/server_key.h"

namespace engine {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::use_awaitable;
using asio::ip::tcp;
using Request = HttpServer::Request;
using Response = HttpServer::Response;

namespace {

constexpr std::size_t mostConnections = 2000;
constexpr std::size_t readBufferSize = 16 << 10;  // read buffer, in bytes; Beast limits the headers to 8 KB
constexpr std::chrono::seconds timeBetweenChecks(5);
constexpr char firstOfTls = 0x16;

tcp::acceptor listenAt(asio::io_context& context, const tcp::endpoint& place) {
  try {
    tcp::acceptor acceptor(context, place.protocol());
    acceptor.set_option(tcp::acceptor::reuse_address(true));
    // The default differs between machines.
    if (place.protocol() == tcp::v6()) acceptor.set_option(asio::ip::v6_only(false));
    acceptor.bind(place);
    acceptor.listen();
    return acceptor;
  } catch (const boost::system::system_error& failure) {
    const std::string what = failure.code() == asio::error::address_in_use  ? " is in use"
                             : failure.code() == asio::error::access_denied ? " may only be used by an administrator"
                                                                            : ": " + failure.code().message();
    throw std::runtime_error("port " + std::to_string(place.port()) + what);
  }
}

// Listens on all addresses, including IPv6 if the machine supports it.
tcp::acceptor listenToAll(asio::io_context& context, std::uint16_t port) {
  beast::error_code isWithoutIPv6;
  tcp::acceptor(context).open(tcp::v6(), isWithoutIPv6);
  return listenAt(context, {isWithoutIPv6 ? tcp::v4() : tcp::v6(), port});
}

// Whether the client is on this machine. Its IPv4 address can be mapped to an IPv6 one.
bool isFromThisMachine(const tcp::socket& socket) {
  const asio::ip::address address = socket.remote_endpoint().address();
  return address.is_loopback() || (address.is_v6() && address.to_v6().is_v4_mapped() &&
                                   make_address_v4(asio::ip::v4_mapped, address.to_v6()).is_loopback());
}

// Parses a request. Returns nullopt if its path contains a folder ".." or its multipart form can't be read.
std::optional<Request> readRequest(const UpgradeRequest& message) {
  Request request;
  request.method = std::string(message.method_string());
  const std::string target(message.target());
  const auto queryStart = std::min(target.find('?'), target.size());
  request.path = http::urlDecoded(target.substr(0, queryStart));
  if ((request.path + "/").find("/../") != std::string::npos) return std::nullopt;
  request.query = http::readForm(std::string_view(target).substr(std::min(queryStart + 1, target.size())));

  for (const auto& header : message) request.headers.emplace_back(header.name_string(), header.value());
  request.cookies = http::readCookies(http::findHeader(request.headers, "Cookie").value_or(""));
  request.body = message.body();
  const std::string type = http::findHeader(request.headers, "Content-Type").value_or("");
  if (type.starts_with("application/x-www-form-urlencoded")) {
    request.form = http::readForm(request.body);
  } else if (type.starts_with("multipart/form-data")) {
    auto form = http::readMultipart(request.body, type);
    if (!form) return std::nullopt;
    request.form = std::move(form->fields);
    request.files = std::move(form->files);
  }
  return request;
}

// An HTTP message that refers to the text of a Response instead of copying it.
using Message = beast::http::response<beast::http::span_body<const char>>;

Message writeResponse(const Response& response, bool keepAlive) {
  Message message;
  message.result(unsigned(response.status));
  message.set(beast::http::field::content_type, response.type);
  for (const auto& [name, value] : response.headers) message.insert(name, value);
  const std::string& body = response.file ? *response.file : response.body;
  message.body() = {body.data(), body.size()};
  message.keep_alive(keepAlive);
  message.prepare_payload();
  return message;
}

}  // namespace

struct HttpServer::Impl {
  const std::string key;  // the key by which clients know this server; empty if it only serves this machine
  ConnectionLimiter limiter{mostConnections};  // outlives the connections, which end with the context
  asio::io_context context{1};
  tcp::acceptor acceptor;
  std::optional<asio::ssl::context> encryption;
  Handler handler;
  std::map<std::string, SocketHandler> socketHandlers;  // by path
  std::vector<std::unique_ptr<WebSocket>> sockets;
  std::size_t largestBody = 16 << 20;

  Impl(Handler given, int port, const std::string& privateKey)
      : key(privateKey.empty() ? "" : keyOf(privateKey)),
        acceptor(key.empty() ? listenAt(context, {asio::ip::address_v4::loopback(), std::uint16_t(port)})
                             : listenToAll(context, std::uint16_t(port))),
        handler(std::move(given)) {
    if (!key.empty()) useServerKey(encryption.emplace(asio::ssl::context::tls_server).native_handle(), privateKey, key);
    asio::co_spawn(context, listen(), asio::detached);
    asio::co_spawn(context, closeIdleConnections(), asio::detached);
  }

  asio::awaitable<void> listen() {
    for (;;) {
      beast::error_code error;
      tcp::socket socket = co_await acceptor.async_accept(asio::redirect_error(use_awaitable, error));
      if (!error) {
        asio::co_spawn(context, serve(std::move(socket)), asio::detached);
        continue;
      }
      logWarning("web server: " + error.message());  // usually too many open files
      limiter.closeOne();
      asio::steady_timer pause(context, std::chrono::milliseconds(100));
      co_await pause.async_wait(use_awaitable);
    }
  }

  asio::awaitable<void> closeIdleConnections() {
    for (asio::steady_timer pause(context);;) {
      pause.expires_after(timeBetweenChecks);
      co_await pause.async_wait(use_awaitable);
      limiter.closeIdle();
    }
  }

  // Whether the client may speak with this server: it knows the key, or is on this machine, as a reverse proxy is.
  asio::awaitable<bool> admits(Stream& stream) {
    if (!encryption) co_return true;
    tcp::socket& socket = stream.next_layer();
    co_await socket.async_wait(tcp::socket::wait_read, use_awaitable);
    char first = 0;
    socket.receive(asio::buffer(&first, 1), tcp::socket::message_peek);
    if (first != firstOfTls) co_return isFromThisMachine(socket);
    stream.encrypt(*encryption);
    co_await stream.handshake(Stream::Side::server);  // throws if the client doesn't know the key
    co_return true;
  }

  // Answers one client, request after request. Errors end this, and with it the connection.
  asio::awaitable<void> serve(tcp::socket socket) {
    socket.set_option(tcp::no_delay(true));
    Stream stream(std::move(socket));
    ConnectionLimiter::Connection connection(limiter, stream.next_layer());
    if (!co_await admits(stream)) co_return;
    connection.admit();

    beast::flat_buffer buffer(readBufferSize);
    for (bool keepAlive = true; keepAlive;) {
      beast::http::request_parser<beast::http::string_body> parser;
      parser.body_limit(largestBody);
      beast::error_code error;
      co_await beast::http::async_read(stream, buffer, parser, asio::redirect_error(use_awaitable, error));
      connection.restartTimeout();
      const bool left = error == beast::http::error::end_of_stream || error == beast::http::error::partial_message;
      if (left || (error && error.category() != make_error_code(beast::http::error::bad_method).category())) co_return;

      keepAlive = !error && parser.get().keep_alive();
      Response response{.status = error == beast::http::error::body_limit ? 413 : 400};
      if (std::optional<Request> request = error ? std::nullopt : readRequest(parser.get())) {
        if (beast::websocket::is_upgrade(parser.get()) && socketHandlers.contains(request->path)) {
          join(std::move(stream), parser.release(), *request);
          co_return;
        }
        response = answer(*request);
      }
      const Message message = writeResponse(response, keepAlive);
      beast::http::response_serializer<Message::body_type> rest(message);
      while (!rest.is_done()) {
        co_await beast::http::async_write_some(stream, rest, use_awaitable);
        connection.restartTimeout();
      }
    }

    // Waits until the client closes the connection: closing it while the client still sends would discard the response.
    stream.next_layer().shutdown(tcp::socket::shutdown_send);
    for (std::array<char, 4096> unread;;)
      co_await stream.next_layer().async_read_some(asio::buffer(unread), use_awaitable);
  }

  Response answer(const Request& request) {
    Response response{.status = 500};
    guarded("web server " + request.path, [&] { response = handler(request); });
    return response;
  }

  void join(Stream stream, UpgradeRequest message, const Request& request) {
    std::erase_if(sockets, [](const auto& socket) { return socket->isClosed(); });
    WebSocket& socket = *sockets.emplace_back(acceptWebSocket(std::move(stream), std::move(message)));
    socket.onOpen = [&socket, request, joined = socketHandlers.at(request.path)] {
      socket.onOpen = nullptr;  // frees the request that the callback holds
      joined(socket, request);
    };
  }
};

HttpServer::HttpServer(Handler handler, int port, const std::string& privateKey)
    : impl_(std::make_unique<Impl>(std::move(handler), port, privateKey)) {}

HttpServer::~HttpServer() = default;

void HttpServer::acceptSockets(const std::string& path, SocketHandler handler) {
  impl_->socketHandlers[path] = std::move(handler);
}

void HttpServer::setLargestBody(std::size_t bytes) { impl_->largestBody = bytes; }
int HttpServer::port() const { return impl_->acceptor.local_endpoint().port(); }
void HttpServer::poll() { impl_->context.poll(); }
void HttpServer::run() { impl_->context.run(); }
void HttpServer::stop() { impl_->context.stop(); }

bool HttpServer::runFor(std::chrono::milliseconds time) {
  impl_->context.run_for(time);
  return !impl_->context.stopped();
}

}  // namespace engine
