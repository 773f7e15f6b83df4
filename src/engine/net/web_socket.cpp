#include "engine/net/web_socket.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <deque>
#include <list>

#include "engine/base/log.h"
#include "engine/net/accept_web_socket.h"
#include "engine/net/address.h"
#include "engine/net/encryption.h"
#include "engine/net/keepalive.h"
#include "engine/net/server_key.h"

namespace engine {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using asio::ip::tcp;

namespace {

constexpr auto longestPoll = std::chrono::milliseconds(4);  // a flood of messages must not delay the picture
// If an address hasn't answered after this time, the next one is tried as well; as in libcurl.
constexpr auto headStart = std::chrono::milliseconds(200);
// Limits of a server's socket: a message that a client sends, and what waits for a client that doesn't read.
constexpr std::size_t longestMessage = 256 << 10, longestOutbox = 1 << 20;  // bytes; battle logs are the longest
constexpr auto longestOpening = std::chrono::seconds(30), longestClosing = std::chrono::seconds(30);
constexpr auto shortClosing = std::chrono::seconds(5);  // if the server has nothing left to send
// Idle timeout of a server's socket. A ping is sent after half of it, before reverse proxies close the connection
// (after 60 s).
constexpr auto longestSilence = std::chrono::seconds(100);
constexpr int brokenOff = 1006;
constexpr int noCode = 1005;

// Never destroyed, because sockets in other static objects may be destroyed later.
asio::io_context& clientContext() {
  static asio::io_context& context = *new asio::io_context(1);
  return context;
}

// Returns the address for the log, without its query, which may hold a secret.
std::string withoutQuery(const std::string& address) { return address.substr(0, address.find('?')); }

// Attempts to reach a server by several addresses at once.
struct Attempts {
  explicit Attempts(const asio::any_io_executor& executor) : change(executor) {}
  std::list<tcp::socket> sockets;
  tcp::socket* connected = nullptr;  // the first that has connected
  std::size_t failures = 0;
  beast::error_code error;    // of the last failure
  asio::steady_timer change;  // is cancelled when an attempt ends
};

// Connects to the first address that answers. Many names have an address that can't be reached, usually an IPv6 one, so
// the next one is tried before an attempt has failed.
asio::awaitable<tcp::socket> connectToAny(tcp::resolver::results_type addresses) {
  const asio::any_io_executor executor = co_await asio::this_coro::executor;
  const auto attempts = std::make_shared<Attempts>(executor);
  for (auto next = addresses.begin(); !attempts->connected;) {
    const bool isLast = next == addresses.end();
    if (isLast && attempts->failures == attempts->sockets.size()) throw boost::system::system_error(attempts->error);
    if (!isLast) {
      tcp::socket& socket = attempts->sockets.emplace_back(executor);
      socket.async_connect((next++)->endpoint(), [attempts, &socket](beast::error_code error) {
        if (error)
          ++attempts->failures, attempts->error = error;
        else if (!attempts->connected)
          attempts->connected = &socket;
        attempts->change.cancel();
      });
    }
    attempts->change.expires_after(isLast ? longestOpening : headStart);
    beast::error_code isChanged;
    co_await attempts->change.async_wait(asio::redirect_error(use_awaitable, isChanged));
    if (isLast && !isChanged) throw boost::system::system_error(asio::error::timed_out);
  }
  tcp::socket connected = std::move(*attempts->connected);
  attempts->sockets.clear();
  co_return connected;
}

}  // namespace

// A connection, from the opening handshake to the end of the closing one. It can outlive its WebSocket until then.
struct WebSocket::Connection : std::enable_shared_from_this<Connection> {
  enum class State { Opening, Open, Over };

  Connection(Stream given, std::string givenName, std::shared_ptr<WebSocket*> owner)
      : stream(std::move(given)),
        resolver(stream.get_executor()),
        pingTimer(stream.get_executor()),
        name(std::move(givenName)),
        socket(std::move(owner)) {
    stream.set_option(websocket::stream_base::timeout::suggested(beast::role_type::client));
    stream.control_callback([this](websocket::frame_type, beast::string_view) { heard = true; });
  }

  PeerVerifier verifier;
  std::optional<asio::ssl::context> encryption;
  websocket::stream<Stream, false> stream;
  tcp::resolver resolver;
  asio::steady_timer pingTimer;
  std::string name;                    // for the log
  std::shared_ptr<WebSocket*> socket;  // the owner; holds nullptr once that is destroyed
  State state = State::Opening;
  std::deque<std::string> outbox;  // its first text is being written
  std::size_t outboxSize = 0;      // bytes
  bool isAccepted = false;         // whether this is the server's side
  bool heard = true;               // whether anything came since the last ping

  static std::unique_ptr<WebSocket> accept(Stream stream, UpgradeRequest request) {
    const std::string target(request.target());
    auto socket = std::make_unique<WebSocket>("web socket " + withoutQuery(target));
    socket->connection_ = std::make_shared<Connection>(std::move(stream), socket->address_, socket->self_);
    socket->connection_->isAccepted = true;
    enableKeepalive(socket->connection_->wire().native_handle());
    socket->connection_->stream.set_option(websocket::stream_base::timeout{longestOpening, longestSilence, true});
    socket->connection_->stream.read_message_max(longestMessage);
    socket->connection_->start(socket->connection_->answer(std::move(request)));
    return socket;
  }

  tcp::socket& wire() { return stream.next_layer().next_layer(); }

  void start(asio::awaitable<void> handshake) {
    asio::co_spawn(stream.get_executor(), live(shared_from_this(), std::move(handshake)), asio::detached);
  }

  asio::awaitable<void> live([[maybe_unused]] std::shared_ptr<Connection> kept, asio::awaitable<void> handshake) {
    try {
      co_await std::move(handshake);
      if (state == State::Over) co_return;
      state = State::Open;
      pingLater();
      tell(&WebSocket::onOpen);

      beast::flat_buffer message;
      while (state == State::Open) {
        co_await stream.async_read(message, use_awaitable);
        heard = true;
        const std::string bytes(static_cast<const char*>(message.cdata().data()), message.size());
        if (state == State::Open) tell(stream.got_text() ? &WebSocket::onText : &WebSocket::onBinary, bytes);
        message.clear();
      }
    } catch (const boost::system::system_error& failure) {
      if (failure.code() != websocket::error::closed)
        fail(failure.code().message());
      else if (std::exchange(state, State::Over) != State::Over)
        end(stream.reason().code ? stream.reason().code : noCode, stream.reason().reason.c_str());
    }
  }

  asio::awaitable<void> connect(std::string url) {
    const std::optional<http::Address> to = http::Address::read(url);
    if (!to || (to->scheme != "ws" && to->scheme != "wss"))
      throw boost::system::system_error(asio::error::invalid_argument);
    const std::string host = to->bareHost();
    const std::string target = to->query.empty() ? to->path : to->path + "?" + to->query;

    pingTimer.expires_after(longestOpening);
    pingTimer.async_wait([self = shared_from_this()](beast::error_code cancelled) {
      if (!cancelled && self->state == State::Opening) self->fail("no answer");
    });
    const auto ends = co_await resolver.async_resolve(host, to->port, use_awaitable);
    tcp::socket connected = co_await connectToAny(ends);
    if (state == State::Over) co_return;
    wire() = std::move(connected);
    wire().set_option(tcp::no_delay(true));
    enableKeepalive(wire().native_handle());
    if (to->scheme == "wss") co_await encrypt(*to, host);
    co_await stream.async_handshake(to->host + ":" + to->port, target, use_awaitable);
  }

  asio::awaitable<void> encrypt(http::Address to, std::string host) {
    verifier = {.host = host, .key = expectedKeyOf(to)};
    encryption.emplace(asio::ssl::context::tls_client);
    if (verifier.key.empty()) encryption->set_default_verify_paths();  // which takes some 30 ms
    verifier.attachTo(encryption->native_handle());
    stream.next_layer().encrypt(*encryption);
    beast::error_code isName;
    asio::ip::make_address(host, isName);
    if (isName) SSL_set_tlsext_host_name(stream.next_layer().encryption(), host.c_str());
    co_await stream.next_layer().handshake(Stream::Side::client);
  }

  asio::awaitable<void> answer(UpgradeRequest request) { co_await stream.async_accept(request, use_awaitable); }

  void send(std::string text) {
    if (state != State::Open) return;
    // Fails later, because the caller may be iterating over all sockets.
    if (isAccepted && !outbox.empty() && outboxSize + text.size() > longestOutbox)
      return asio::post(stream.get_executor(), [self = shared_from_this()] { self->fail("it doesn't read"); });
    outboxSize += text.size();
    outbox.push_back(std::move(text));
    if (outbox.size() == 1) write();
  }

  void write() {
    stream.async_write(asio::buffer(outbox.front()), [self = shared_from_this()](beast::error_code error, std::size_t) {
      if (error) return self->fail(error.message());
      self->outboxSize -= self->outbox.front().size();
      self->outbox.pop_front();
      if (!self->outbox.empty())
        self->write();
      else if (self->state == State::Over)
        self->startClosing();
    });
  }

  void startClosing() {
    stream.async_close(websocket::close_code::normal,
                       [self = shared_from_this()](beast::error_code) { self->pingTimer.cancel(); });
  }

  void pingLater() {
    pingTimer.cancel();
    if (state != State::Open || (*socket)->pingInterval_.count() == 0) return;
    pingTimer.expires_after((*socket)->pingInterval_);
    pingTimer.async_wait([self = shared_from_this()](beast::error_code cancelled) {
      if (!cancelled && self->state == State::Open) self->ping();
    });
  }

  void ping() {
    if (!std::exchange(heard, false)) return fail("no answer to a ping");
    stream.async_ping({}, [self = shared_from_this()](beast::error_code) {});
    pingLater();
  }

  void close() {
    const State before = std::exchange(state, State::Over);
    if (before == State::Over) return;
    pingTimer.expires_after(isAccepted && outbox.empty() ? shortClosing : longestClosing);
    pingTimer.async_wait([self = shared_from_this()](beast::error_code cancelled) {
      if (!cancelled) self->disconnect();
    });
    if (before == State::Opening)
      disconnect();
    else if (outbox.empty())
      startClosing();
    asio::post(stream.get_executor(), [self = shared_from_this()] { self->end(websocket::close_code::normal, ""); });
  }

  void disconnect() {
    pingTimer.cancel();
    resolver.cancel();
    beast::error_code ignored;
    wire().close(ignored);
  }

  void fail(const std::string& what) {
    if (std::exchange(state, State::Over) == State::Over) return;
    // Not logged by servers, which often lose a client without a closing handshake.
    if (!isAccepted) logWarning(name + ": " + what);
    pingTimer.cancel();
    disconnect();
    tell(&WebSocket::onError, what);
    end(brokenOff, what);
  }

  void end(int code, const std::string& reason) {
    const auto kept = shared_from_this();
    if (*socket && (*socket)->connection_ == kept) (*socket)->connection_ = nullptr;
    tell(&WebSocket::onClosed, code, reason);
  }

  template <class Event, class... Arguments>
  void tell(Event WebSocket::* event, const Arguments&... arguments) {
    if (!*socket) return;
    const Event call = (*socket)->*event;  // a copy: it may destroy its socket
    if (call) guarded(name, [&] { call(arguments...); });
  }
};

WebSocket::WebSocket(std::string given) : address_(std::move(given)), self_(std::make_shared<WebSocket*>(this)) {}

WebSocket::~WebSocket() {
  *self_ = nullptr;
  if (connection_) connection_->close();
}

void WebSocket::open() {
  if (connection_ && connection_->state != Connection::State::Over) return;
  connection_ = std::make_shared<Connection>(Stream(tcp::socket(clientContext())), withoutQuery(address_), self_);
  connection_->start(connection_->connect(address_));
}

void WebSocket::close() {
  if (connection_) connection_->close();
}

bool WebSocket::isOpen() const { return connection_ && connection_->state == Connection::State::Open; }
bool WebSocket::isClosed() const { return !connection_; }

void WebSocket::send(std::string text) {
  if (connection_) connection_->send(std::move(text));
}

void WebSocket::startPings(std::chrono::milliseconds interval) {
  pingInterval_ = interval;
  if (connection_) connection_->pingLater();
}

void WebSocket::stopPings() { startPings(std::chrono::milliseconds(0)); }

void WebSocket::pollAll() {
  const auto end = std::chrono::steady_clock::now() + longestPoll;
  clientContext().restart();
  while (clientContext().poll_one() && std::chrono::steady_clock::now() < end) {
  }
}

std::unique_ptr<WebSocket> acceptWebSocket(Stream stream, UpgradeRequest request) {
  return WebSocket::Connection::accept(std::move(stream), std::move(request));
}

}  // namespace engine
