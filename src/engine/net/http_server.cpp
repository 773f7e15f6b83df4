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
#include <map>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/net/accept_web_socket.h"
#include "engine/net/crowd.h"
#include "engine/net/encryption.h"

namespace engine {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::use_awaitable;
using asio::ip::tcp;
using Request = HttpServer::Request;
using Response = HttpServer::Response;

namespace {

using Clock = Crowd::Clock;

// All are served by turns, so nobody may take much of the others' time, nor of the files that a program may open.
constexpr std::ptrdiff_t mostFields = 1000;                   // of a form
constexpr std::size_t mostCallers = 300, mostFriends = 2000;  // beside a client; as a program of its own
constexpr std::size_t longestLine = 16 << 10;                 // bytes; all lines behind a body together, too
constexpr auto timeBetweenLooks = std::chrono::seconds(5);
// What they take at least.
constexpr std::chrono::microseconds costOfAgreement{500}, costOfRequest{100}, costOfPortion{20};  // of a reply
constexpr std::chrono::milliseconds costOfSocket{5};  // above all memory, for half a minute or more
constexpr char firstOfEncrypted = 0x16;

tcp::acceptor listenAt(asio::io_context& context, const tcp::endpoint& place) {
  try {
    tcp::acceptor acceptor(context, place.protocol());
    acceptor.set_option(tcp::acceptor::reuse_address(true));
    if (place.protocol() == tcp::v6()) acceptor.set_option(asio::ip::v6_only(false));  // some machines say otherwise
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

// For everybody by both kinds of addresses, where the machine knows the newer one.
tcp::acceptor listenToAll(asio::io_context& context, std::uint16_t port) {
  beast::error_code isWithoutIPv6;
  tcp::acceptor(context).open(tcp::v6(), isWithoutIPv6);
  return listenAt(context, {isWithoutIPv6 ? tcp::v4() : tcp::v6(), port});
}

bool hasTooManyFields(std::string_view form) { return std::ranges::count(form, '&') >= mostFields; }

// None when the target or the form can't be read.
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
    if (hasTooManyFields(request.body)) return std::nullopt;
    request.form = http::readForm(request.body);
  } else if (type.starts_with("multipart/form-data")) {
    auto form = http::readMultipart(request.body, type);
    if (!form) return std::nullopt;
    request.form = std::move(form->fields);
    request.files = std::move(form->files);
  }
  return request;
}

// A web server on this machine that passes requests on names the client last.
std::string networkBehind(const UpgradeRequest& message) {
  std::string clients;
  for (auto [header, end] = message.equal_range("X-Forwarded-For"); header != end; ++header)
    clients = std::string(header->value());
  beast::error_code isNone;
  const auto client = asio::ip::make_address(trimmed(clients.substr(clients.rfind(',') + 1)), isNone);
  return isNone ? "" : networkOf(client);
}

// It refers to the response's text.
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
  Crowd crowd;  // which callers leave when the context goes
  asio::io_context context{1};
  tcp::acceptor acceptor;
  std::optional<asio::ssl::context> encryption;
  Handler handler;
  std::map<std::string, SocketHandler> socketHandlers;  // by path
  std::vector<std::unique_ptr<WebSocket>> sockets;
  std::size_t largestBody = 16 << 20;

  Impl(Handler given, int port, const std::string& privateKey)
      : acceptor(privateKey.empty() ? listenAt(context, {asio::ip::address_v4::loopback(), std::uint16_t(port)})
                                    : listenToAll(context, std::uint16_t(port))),
        handler(std::move(given)) {
    if (!privateKey.empty()) holdKey(encryption.emplace(asio::ssl::context::tls_server).native_handle(), privateKey);
    asio::co_spawn(context, listen(), asio::detached);
    asio::co_spawn(context, hangUpOnTheIdle(), asio::detached);
  }

  asio::awaitable<void> listen() {
    for (;;) {
      beast::error_code error;
      tcp::socket socket = co_await acceptor.async_accept(asio::redirect_error(use_awaitable, error));
      if (error || crowd.size() >= (encryption ? mostFriends : mostCallers)) crowd.makeRoom();
      if (!error) {
        asio::co_spawn(context, serve(std::move(socket)), asio::detached);
        continue;
      }
      // Too many open files, as a rule: some will be closed soon.
      logWarning("web server: " + error.message());
      asio::steady_timer pause(context, std::chrono::milliseconds(100));
      co_await pause.async_wait(use_awaitable);
    }
  }

  asio::awaitable<void> hangUpOnTheIdle() {
    for (asio::steady_timer pause(context);;) {
      pause.expires_after(timeBetweenLooks);
      co_await pause.async_wait(use_awaitable);
      crowd.hangUpOnTheIdle();
    }
  }

  asio::awaitable<void> awaitTurn(Crowd::Caller& caller, const std::string& network, Clock::duration cost) {
    caller.turn.expires_at(crowd.book(network, cost));
    if (caller.turn.expiry() > Clock::now()) co_await caller.turn.async_wait(use_awaitable);
  }

  // The client decides whether it speaks encrypted, with its first byte.
  asio::awaitable<bool> beginsEncrypted(tcp::socket& socket) const {
    if (!encryption) co_return false;
    co_await socket.async_wait(tcp::socket::wait_read, use_awaitable);
    char first = 0;
    socket.receive(asio::buffer(&first, 1), tcp::socket::message_peek);
    co_return first == firstOfEncrypted;
  }

  // Answers one client, request after request. An error that isn't looked at means that it has left: that ends the
  // call.
  asio::awaitable<void> serve(tcp::socket socket) {
    socket.set_option(tcp::no_delay(true));
    Stream stream(std::move(socket));
    Crowd::Caller caller(crowd, stream.next_layer());
    const bool isEncrypted = co_await beginsEncrypted(stream.next_layer());
    if (isEncrypted) {
      if (crowd.isOverrun(caller.network)) co_return;
      co_await awaitTurn(caller, caller.network, costOfAgreement);
      stream.encrypt(*encryption);
      co_await stream.agree(Stream::Side::server);
    }
    const bool isLetIn = isEncrypted || asWritten(stream.next_layer().remote_endpoint().address()).is_loopback();

    beast::flat_buffer buffer(longestLine);
    for (bool keepAlive = true; keepAlive;) {
      beast::http::request_parser<beast::http::string_body> parser;
      parser.body_limit(largestBody);
      beast::error_code error;
      co_await beast::http::async_read_header(stream, buffer, parser, asio::redirect_error(use_awaitable, error));
      caller.hasMoved();
      if (!error && isLetIn)
        co_await beast::http::async_read(stream, buffer, parser, asio::redirect_error(use_awaitable, error));
      const bool left = error == beast::http::error::end_of_stream || error == beast::http::error::partial_message;
      if (left || (error && error.category() != make_error_code(beast::http::error::bad_method).category())) co_return;

      keepAlive = !error && isLetIn && parser.get().keep_alive();
      const std::string network = caller.network.empty() ? networkBehind(parser.get()) : caller.network;
      Response response{.status = error == beast::http::error::body_limit ? 413 : 400};
      if (!isLetIn) {
        response = {.status = 403, .body = "This server speaks encrypted: https\n"};
      } else if (!error) {
        // A socket keeps its request until the other end has been answered, so that may hold no more than a head.
        const bool isSocket = beast::websocket::is_upgrade(parser.get()) && parser.get().body().empty();
        co_await awaitTurn(caller, network, isSocket ? costOfSocket : costOfRequest);
        const Clock::time_point start = Clock::now();
        // Not before, for it takes three times as much memory as what came.
        if (std::optional<Request> request = readRequest(parser.get())) {
          request->port = acceptor.local_endpoint().port();
          request->network = network;
          if (isSocket && socketHandlers.contains(request->path)) {
            join(std::move(stream), parser.release(), *request);
            co_return;
          }
          response = answer(*request);
        }
        crowd.book(network, Clock::now() - start);
      }
      const Message message = writeResponse(response, keepAlive);
      beast::http::response_serializer<Message::body_type> rest(message);
      while (!rest.is_done()) {
        caller.hasMoved();
        co_await awaitTurn(caller, network, costOfPortion);
        co_await beast::http::async_write_some(stream, rest, use_awaitable);
      }
      caller.hasMoved();
    }

    // Closing while the client still sends would tear the response away from it.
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
      socket.onOpen = nullptr;  // it would keep the request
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
