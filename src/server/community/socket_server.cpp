#include "server/community/socket_server.h"

#include "rules/errors.h"
#include "server/game_server.h"

using namespace engine;

namespace {

struct ClientFrame {
  SocketServer::Said C;
  std::string H;
  FIELDS(C, H)
};

}  // namespace

SocketServer::SocketServer(GameServer& game) : game_(game) {
  registerChatHandlers(*this, game);
  registerConquestHandlers(*this, game);
}

void SocketServer::accept(WebSocket& socket, const HttpServer::Request& request) {
  const std::string* const ticket = http::find(request.query, ticketName);
  const auto peer = peers_.insert(peers_.end(), Peer{&socket, &game_.database, ticket ? *ticket : ""});
  socket.onText = [this, peer](std::string_view text) { handleFrame(*peer, text); };
  socket.onClosed = [this, peer](int, const std::string&) {
    advanceTime();  // starts a game that is due, so that the player keeps his place in it
    guarded("leaving a channel", [&] { leave(*peer); });
    peers_.erase(peer);
  };
}

void SocketServer::closeSockets(const std::string& nickname) {
  game_.database.afterwards([this, nickname] {
    advanceTime();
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

void SocketServer::handleFrame(Peer& peer, std::string_view text) {
  ClientFrame frame;
  const auto found = fromJson(text, frame) ? rules_.end() : rules_.find(frame.H);
  if (found == rules_.end()) return logWarning("the server drops a socket frame that it can't use");
  const Rule& rule = found->second;
  if (rule.channel == Channel::Conquest) advanceTime();  // ends games whose time is up, before the message is handled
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
  game_.database.protect(peer);
  peer.channel = channel;
  peer.nickname = nickname;
}

void SocketServer::leave(Peer& peer) {
  game_.database.transact([&] {
    game_.database.protect(peer);
    const Channel channel = std::exchange(peer.channel, Channel::None);
    const auto listener = exits_.find(channel);
    if (listener != exits_.end() && !isOn(channel, peer.nickname)) listener->second(peer.nickname);
  });
}
