// Limits a server's HTTP connections, but not its web sockets: how many there are, and for how long one may stay idle.
// Only http_server.cpp and its test include this.
#pragma once

#include <boost/asio/ip/tcp.hpp>
#include <chrono>
#include <list>

namespace engine {

class ConnectionLimiter {
  using Clock = std::chrono::steady_clock;
  using Socket = boost::asio::ip::tcp::socket;

 public:
  // Counts a socket until this is destroyed, or the limiter closes the socket.
  class Connection {
   public:
    Connection(ConnectionLimiter& limiter, Socket& socket) : limiter_(limiter), socket_(socket) {
      if (limiter.notAdmitted_.size() + limiter.admitted_.size() >= limiter.most_) limiter.closeOne();
      place_ = list_->insert(list_->end(), this);
    }
    ~Connection() { list_->erase(place_); }
    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;

    void admit() { moveTo(limiter_.admitted_); }
    void restartTimeout() { moveTo(*list_); }

   private:
    friend ConnectionLimiter;

    void moveTo(std::list<Connection*>& list) {
      list.splice(list.end(), *list_, place_);
      list_ = &list;
      lastUse_ = Clock::now();
    }
    void close() {
      boost::system::error_code ignored;
      socket_.close(ignored);
      moveTo(limiter_.closed_);
    }

    ConnectionLimiter& limiter_;
    Socket& socket_;
    std::list<Connection*>* list_ = &limiter_.notAdmitted_;
    std::list<Connection*>::iterator place_;
    Clock::time_point lastUse_ = Clock::now();
  };

  explicit ConnectionLimiter(std::size_t mostConnections) : most_(mostConnections) {}

  // Makes room for another connection: closes the oldest that hasn't been admitted, or else the one idle for longest.
  // The game's clients reconnect.
  void closeOne() {
    if (!notAdmitted_.empty())
      notAdmitted_.front()->close();
    else if (!admitted_.empty())
      admitted_.front()->close();
  }

  void closeIdle() {
    closeIdle(notAdmitted_, std::chrono::seconds(10));
    closeIdle(admitted_, std::chrono::seconds(120));  // longer than libcurl keeps a connection for its next request
  }

 private:
  static void closeIdle(const std::list<Connection*>& list, Clock::duration timeout) {
    while (!list.empty() && Clock::now() - list.front()->lastUse_ > timeout) list.front()->close();
  }

  const std::size_t most_;
  // Each list is sorted by the last use, the earliest first.
  std::list<Connection*> notAdmitted_;  // HttpServer hasn't checked yet whether they may connect
  std::list<Connection*> admitted_;
  std::list<Connection*> closed_;  // closed, but not yet destroyed by their owners
};

}  // namespace engine
