// Who is connected to a server, and how they share it. What somebody holds or costs is taken from his own network, so
// that strangers keep nobody else out: an IPv4 address, or the first 64 bits of an IPv6 one, of which everybody has
// plenty. For this folder alone: Boost's headers are slow to compile.
#pragma once

#include <algorithm>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <chrono>
#include <list>
#include <string>
#include <unordered_map>

namespace engine {

// Who listens to both kinds of addresses sees the older ones in the form of the newer.
inline boost::asio::ip::address asWritten(const boost::asio::ip::address& address) {
  if (!address.is_v6() || !address.to_v6().is_v4_mapped()) return address;
  return make_address_v4(boost::asio::ip::v4_mapped, address.to_v6());
}

// "203.0.113.7", "2001:db8:0:1::"; empty for this machine.
inline std::string networkOf(const boost::asio::ip::address& given) {
  const boost::asio::ip::address address = asWritten(given);
  if (address == boost::asio::ip::address_v4::loopback() || address == boost::asio::ip::address_v6::loopback())
    return "";
  if (address.is_v4()) return address.to_string();
  boost::asio::ip::address_v6::bytes_type bytes = address.to_v6().to_bytes();
  std::fill(bytes.begin() + 8, bytes.end(), std::uint8_t(0));
  return boost::asio::ip::address_v6(bytes).to_string();
}

class Crowd {
 public:
  using Clock = std::chrono::steady_clock;

  // A connection, for as long as it lives. The one that has kept us waiting longest stands first.
  class Caller {
   public:
    Caller(Crowd& crowd, boost::asio::ip::tcp::socket& socket)
        : network(networkOf(socket.remote_endpoint().address())),
          turn(socket.get_executor()),
          crowd_(crowd),
          place_(crowd.callers_.insert(crowd.callers_.end(), this)),
          socket_(socket) {}
    ~Caller() { list().erase(place_); }
    Caller(const Caller&) = delete;
    Caller& operator=(const Caller&) = delete;

    const std::string network;
    boost::asio::steady_timer turn;  // to be served; nobody waits for it any more once we have hung up

    void hasMoved() {
      hasAsked_ = true;
      lastMove_ = Clock::now();
      list().splice(list().end(), list(), place_);
    }

   private:
    friend Crowd;
    std::list<Caller*>& list() { return isGone_ ? crowd_.gone_ : crowd_.callers_; }
    void hangUp() {
      boost::system::error_code ignored;
      socket_.close(ignored);
      turn.cancel();
      crowd_.gone_.splice(crowd_.gone_.end(), list(), place_);
      isGone_ = true;
    }

    Crowd& crowd_;
    std::list<Caller*>::iterator place_;
    boost::asio::ip::tcp::socket& socket_;
    Clock::time_point lastMove_ = Clock::now();
    bool hasAsked_ = false;  // for anything yet
    bool isGone_ = false;
  };

  std::size_t size() const { return callers_.size(); }

  // Whoever hasn't asked for anything goes first, then who has rested: such a client connects again. It is the network
  // with most of these that loses the one it has had for longest; among equals, the one that has waited longest of all.
  void makeRoom() {
    if (!hangUpOnOne(false)) hangUpOnOne(true);
  }

  void hangUpOnTheIdle() {
    for (auto next = callers_.begin(); next != callers_.end();) {
      Caller* const caller = *next++;
      if (Clock::now() - caller->lastMove_ > (caller->hasAsked_ ? patience : patienceWithSilent)) caller->hangUp();
    }
    std::erase_if(bookedUntil_, [](const auto& entry) { return entry.second < Clock::now() - atOnce; });
  }

  // Whether so many of a network wait already that no more may.
  bool isOverrun(const std::string& network) const {
    const auto booked = bookedUntil_.find(network);
    return booked != bookedUntil_.end() && booked->second > Clock::now() + longestQueue;
  }

  // When something that takes the server so long may begin. A network has a quarter of its time, and may have a little
  // of that at once.
  Clock::time_point book(const std::string& network, Clock::duration cost) {
    if (network.empty()) return Clock::now();
    Clock::time_point& until = bookedUntil_[network];
    const Clock::time_point start = std::max(until, Clock::now() - atOnce);
    until = start + 4 * cost;
    return start;
  }

 private:
  // With one who neither sends nor reads. Clients use no connection again that has rested for so long.
  static constexpr Clock::duration patience = std::chrono::seconds(120), patienceWithSilent = std::chrono::seconds(20);
  static constexpr Clock::duration atOnce = std::chrono::milliseconds(400), longestQueue = std::chrono::seconds(5);

  bool hangUpOnOne(bool hasAsked) {
    const auto isMeant = [&](const Caller* one) { return one->hasAsked_ == hasAsked; };
    std::unordered_map<std::string_view, int> sizes;
    for (const Caller* const caller : callers_)
      if (isMeant(caller)) ++sizes[caller->network];
    if (sizes.empty()) return false;
    const int most = std::ranges::max_element(sizes, {}, [](const auto& one) { return one.second; })->second;
    const auto isNext = [&](const Caller* one) { return isMeant(one) && sizes[one->network] == most; };
    (*std::ranges::find_if(callers_, isNext))->hangUp();
    return true;
  }

  std::list<Caller*> callers_;
  std::list<Caller*> gone_;                                         // who were hung up on, until that is noticed
  std::unordered_map<std::string, Clock::time_point> bookedUntil_;  // by network
};

}  // namespace engine
