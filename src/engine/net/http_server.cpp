#include "engine/net/http_server.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/http/write.hpp>
#include <boost/beast/websocket/rfc6455.hpp>
#include <list>
#include <map>

#include "engine/base/log.h"
#include "engine/net/accept_web_socket.h"

namespace engine {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::use_awaitable;
using asio::ip::tcp;
using Request = HttpServer::Request;
using Response = HttpServer::Response;

namespace {

using Clock = std::chrono::steady_clock;

// All are served by turns, so nobody may take much of the others' time, nor of the files that a program may open.
constexpr std::ptrdiff_t mostFields = 1000;  // of a form
constexpr std::size_t mostCallers = 300;
// With one who neither sends nor reads. Clients use no connection again that has rested for so long.
constexpr auto patience = std::chrono::seconds(120);
constexpr auto timeBetweenLooks = std::chrono::seconds(5);

// A connection, in a list where the one that has kept us waiting longest stands first.
class Caller {
 public:
  using List = std::list<Caller*>;

  Caller(List& all, tcp::socket& wire) : all_(all), place_(all.insert(all.end(), this)), wire_(wire) {}
  ~Caller() { all_.erase(place_); }
  Caller(const Caller&) = delete;
  Caller& operator=(const Caller&) = delete;

  void hasMoved() {
    lastMove_ = Clock::now();
    all_.splice(all_.end(), all_, place_);
  }
  bool isIdle() const { return Clock::now() - lastMove_ > patience; }
  void hangUp() {
    beast::error_code ignored;
    wire_.close(ignored);
  }

 private:
  List& all_;
  List::iterator place_;
  tcp::socket& wire_;
  Clock::time_point lastMove_ = Clock::now();
};

tcp::acceptor listenAt(asio::io_context& context, const std::string& host, int port) {
  try {
    return {context, tcp::endpoint(asio::ip::make_address(host), std::uint16_t(port))};
  } catch (const boost::system::system_error& failure) {
    const std::string what = failure.code() == asio::error::address_in_use  ? " is in use"
                             : failure.code() == asio::error::access_denied ? " may only be used by an administrator"
                                                                            : ": " + failure.code().message();
    throw std::runtime_error("port " + std::to_string(port) + what);
  }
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

beast::http::response<beast::http::string_body> writeResponse(Response response, bool keepAlive) {
  beast::http::response<beast::http::string_body> message;
  message.result(unsigned(response.status));
  message.set(beast::http::field::content_type, response.type);
  for (const auto& [name, value] : response.headers) message.insert(name, value);
  message.body() = std::move(response.body);
  message.keep_alive(keepAlive);
  message.prepare_payload();
  return message;
}

}  // namespace

struct HttpServer::Impl {
  Caller::List callers;  // who leave it when the context goes
  asio::io_context context{1};
  tcp::acceptor acceptor;
  Handler handler;
  std::map<std::string, SocketHandler> socketHandlers;  // by path
  std::vector<std::unique_ptr<WebSocket>> sockets;
  std::size_t largestBody = 16 << 20;

  Impl(Handler given, int port, const std::string& host)
      : acceptor(listenAt(context, host, port)), handler(std::move(given)) {
    asio::co_spawn(context, listen(), asio::detached);
    asio::co_spawn(context, hangUpOnTheIdle(), asio::detached);
  }

  asio::awaitable<void> listen() {
    for (;;) {
      beast::error_code error;
      tcp::socket wire = co_await acceptor.async_accept(asio::redirect_error(use_awaitable, error));
      // Whoever comes is let in; a client that was only resting connects again.
      if (!callers.empty() && (error || callers.size() >= mostCallers)) callers.front()->hangUp();
      if (!error) {
        asio::co_spawn(context, serve(std::move(wire)), asio::detached);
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
      for (Caller* const caller : callers)
        if (caller->isIdle()) caller->hangUp();
    }
  }

  // Answers one client, request after request. An error that isn't looked at means that it has left: that ends the
  // call.
  asio::awaitable<void> serve(tcp::socket wire) {
    wire.set_option(tcp::no_delay(true));
    Caller caller(callers, wire);
    beast::flat_buffer buffer;
    for (bool keepAlive = true; keepAlive;) {
      beast::http::request_parser<beast::http::string_body> parser;
      parser.body_limit(largestBody);
      beast::error_code error;
      co_await beast::http::async_read_header(wire, buffer, parser, asio::redirect_error(use_awaitable, error));
      caller.hasMoved();
      if (!error) co_await beast::http::async_read(wire, buffer, parser, asio::redirect_error(use_awaitable, error));
      const bool left = error == beast::http::error::end_of_stream || error == beast::http::error::partial_message;
      if (left || (error && error.category() != make_error_code(beast::http::error::bad_method).category())) co_return;

      keepAlive = !error && parser.get().keep_alive();
      std::optional<Request> request = error ? std::nullopt : readRequest(parser.get());
      if (request) request->port = acceptor.local_endpoint().port();
      if (request && beast::websocket::is_upgrade(parser.get()) && socketHandlers.contains(request->path)) {
        join(std::move(wire), parser.release(), *request);
        co_return;
      }
      Response response{.status = error == beast::http::error::body_limit ? 413 : 400};
      if (request) response = answer(*request);
      auto message = writeResponse(std::move(response), keepAlive);
      beast::http::response_serializer<beast::http::string_body> rest(message);
      while (!rest.is_done()) {
        caller.hasMoved();
        co_await beast::http::async_write_some(wire, rest, use_awaitable);
      }
      caller.hasMoved();
    }

    // Closing while the client still sends would tear the response away from it.
    wire.shutdown(tcp::socket::shutdown_send);
    for (std::array<char, 4096> unread;;) co_await wire.async_read_some(asio::buffer(unread), use_awaitable);
  }

  Response answer(const Request& request) {
    Response response{.status = 500};
    guarded("web server " + request.path, [&] { response = handler(request); });
    return response;
  }

  void join(tcp::socket wire, UpgradeRequest message, const Request& request) {
    std::erase_if(sockets, [](const auto& socket) { return socket->isClosed(); });
    WebSocket& socket = *sockets.emplace_back(acceptWebSocket(std::move(wire), std::move(message)));
    socket.onOpen = [&socket, request, joined = socketHandlers.at(request.path)] { joined(socket, request); };
  }
};

HttpServer::HttpServer(Handler handler, int port, const std::string& host)
    : impl_(std::make_unique<Impl>(std::move(handler), port, host)) {}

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
