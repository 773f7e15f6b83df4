// A TCP connection, with or without TLS, for HTTP and web sockets. Only engine/net includes this, because Boost's
// headers are slow to compile.
#pragma once

#include <utility>  // awaitable.hpp of Boost 1.74 needs it, but doesn't include it

#include <boost/asio/awaitable.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/websocket/teardown.hpp>
#include <memory>

namespace engine {

class Stream {
 public:
  using Socket = boost::asio::ip::tcp::socket;
  using executor_type = Socket::executor_type;
  using Side = boost::asio::ssl::stream_base::handshake_type;

  explicit Stream(Socket socket) : socket_(std::make_unique<Socket>(std::move(socket))) {}

  // Starts TLS; handshake() does the handshake.
  void encrypt(boost::asio::ssl::context& context) { encrypted_ = std::make_unique<Encrypted>(*socket_, context); }
  boost::asio::awaitable<void> handshake(Side side) {
    return encrypted_->async_handshake(side, boost::asio::use_awaitable);
  }
  SSL* encryption() { return encrypted_->native_handle(); }

  executor_type get_executor() { return socket_->get_executor(); }
  Socket& next_layer() { return *socket_; }
  const Socket& next_layer() const { return *socket_; }

  template <class Buffers, class Handler>
  auto async_read_some(const Buffers& buffers, Handler&& handler) {
    return encrypted_ ? encrypted_->async_read_some(buffers, std::forward<Handler>(handler))
                      : socket_->async_read_some(buffers, std::forward<Handler>(handler));
  }
  template <class Buffers, class Handler>
  auto async_write_some(const Buffers& buffers, Handler&& handler) {
    return encrypted_ ? encrypted_->async_write_some(buffers, std::forward<Handler>(handler))
                      : socket_->async_write_some(buffers, std::forward<Handler>(handler));
  }

 private:
  using Encrypted = boost::asio::ssl::stream<Socket&>;
  std::unique_ptr<Socket> socket_;  // on the heap, because encrypted_ refers to it
  std::unique_ptr<Encrypted> encrypted_;
};

// Beast calls this at the end of a web socket's closing handshake.
template <class Handler>
void async_teardown(boost::beast::role_type role, Stream& stream, Handler&& handler) {
  boost::beast::websocket::async_teardown(role, stream.next_layer(), std::forward<Handler>(handler));
}

}  // namespace engine
