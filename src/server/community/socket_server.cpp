#include "server/community/socket_server.h"

#include "rules/errors.h"
#include "server/game_server.h"

using namespace engine;

namespace {

constexpr std::size_t longestFrame = 16 << 10, longestReport = 256 << 10;  // bytes; the latter hold a battle log
constexpr std::ptrdiff_t mostOfOnePlayer = 4;  // on a channel: an old connection may not know yet that it is dead

struct ClientFrame {
  SocketServer::Said C;
  std::string H;
  FIELDS(C, H)
};

}  // namespace

SocketServer::SocketServer(GameServer& game) : game_(game) {
  hearChats(*this, game);
  hearConquest(*this, game);
}

void SocketServer::accept(WebSocket& socket, const HttpServer::Request& request) {
  const std::string* const ticket = http::find(request.query, ticketName);
  if (peers_.size() >= mostPeers) makeRoom();
  socket.setLongestMessage(longestFrame);  // whoever sends holds memory
  const auto peer = peers_.insert(peers_.end(), Peer{&socket, &game_.database, ticket ? *ticket : "", request.network});
  socket.onText = [this, peer](std::string_view text) {
    peers_.splice(peers_.end(), peers_, peer);
    hear(*peer, text);
  };
  socket.onClosed = [this, peer](int, const std::string&) {
    passTime();  // a game that should have begun keeps the place
    guarded("leaving a channel", [&] { leave(*peer); });
    peers_.erase(peer);
  };
}

// Clients enter a channel at once. Whoever hasn't goes first, then who has been silent for longest: a client comes
// back. As with other connections, it is the network with most of them that loses one.
void SocketServer::makeRoom() const {
  if (!closeOne(false)) closeOne(true);
}

bool SocketServer::closeOne(bool hasEntered) const {
  const auto isMeant = [&](const Peer& peer) {
    return (peer.channel != Channel::None) == hasEntered && peer.socket->isOpen();
  };
  std::unordered_map<std::string_view, int> sizes;
  int most = 0;
  for (const Peer& peer : peers_)
    if (isMeant(peer)) most = std::max(most, ++sizes[peer.network]);
  const auto next =
      std::ranges::find_if(peers_, [&](const Peer& peer) { return isMeant(peer) && sizes[peer.network] == most; });
  if (next == peers_.end()) return false;
  next->socket->close();
  return true;
}

void SocketServer::dismiss(const std::string& nickname) {
  game_.database.afterwards([this, nickname] {
    passTime();
    for (Peer& peer : peers_) {
      if (peer.channel == Channel::None || peer.nickname != nickname) continue;
      leave(peer);
      peer.socket->close();
    }
  });
}

void SocketServer::Peer::sendFrame(const std::string& frame) const {
  database->afterwards([to = socket, frame] { to->send(frame); });
}

void SocketServer::Peer::refuse(const std::string& name, Error error) const {
  sendFrame(toJson(WebSocketHandler{name, std::nullopt, codeOf(error)}));
}

bool SocketServer::isOn(Channel channel, const std::string& nickname) const {
  return std::ranges::any_of(peers_,
                             [&](const Peer& peer) { return peer.channel == channel && peer.nickname == nickname; });
}

void SocketServer::hear(Peer& peer, std::string_view text) {
  ClientFrame frame;
  const bool isReadable =
      text.size() <= (peer.channel == Channel::Conquest ? longestReport : longestFrame) && !fromJson(text, frame);
  const auto found = isReadable ? rules_.find(frame.H) : rules_.end();
  if (found == rules_.end()) {
    if (!std::exchange(hasHeardBabble_, true)) logWarning("the server drops socket frames that it can't use");
    return;
  }
  const Rule& rule = found->second;
  if (rule.channel == Channel::Conquest) passTime();  // whoever enters hears of what is over from the entry alone
  try {
    game_.database.transact([&] {
      if (rule.isEntry) enter(peer, rule.channel, frame.C.nickname);
      require(peer.channel == rule.channel, Error::NoSession);
      rule.listener(peer, frame.C);
    });
  } catch (const Refusal& refusal) {
    peer.refuse(frame.H, refusal.error);
  } catch (const DatabaseFailure& failure) {
    logError("the server can't save: " + std::string(failure.what()));
    peer.refuse(frame.H, Error::CannotSave);
  }
}

void SocketServer::enter(Peer& peer, Channel channel, const std::string& nickname) {
  const GameServer::Session* const session = game_.sessionOf(nickname);
  require(session && session->ticket == peer.ticket, Error::NoSession);
  leave(peer);
  const auto isAnother = [&](const Peer& other) {
    return other.channel == channel && other.nickname == nickname && other.socket->isOpen();
  };
  if (std::ranges::count_if(peers_, isAnother) >= mostOfOnePlayer)
    std::ranges::find_if(peers_, isAnother)->socket->close();
  game_.database.protect(peer);
  peer.channel = channel;
  peer.nickname = nickname;
  peer.socket->setLongestMessage(longestReport);
}

void SocketServer::leave(Peer& peer) {
  game_.database.transact([&] {
    game_.database.protect(peer);
    const Channel channel = std::exchange(peer.channel, Channel::None);
    const auto listener = exits_.find(channel);
    if (listener != exits_.end() && !isOn(channel, peer.nickname)) listener->second(peer.nickname);
  });
}
