#include "net/transport/web_socket_handler.h"

#include <unordered_map>

#include "engine/base/log.h"
#include "engine/data/json.h"
#include "net/requests/chat_messages.h"
#include "net/requests/conquest_messages.h"

using namespace Net::WebSocket;

namespace {

// What other players wrote stays out of the log.
bool drop(const std::string& why) {
  engine::logWarning("a socket frame is dropped: " + why);
  return false;
}

template <class Message>
bool deliver(const WebSocketHandler& frame) {
  Message message;
  if (frame.C && engine::readJson(*frame.C, engine::typeOf<Message>(), &message))
    return drop(Message::Name() + " can't be read");
  try {
    if (!frame.C && frame.E)
      message.Failed(*frame.E);
    else
      message.Succeeded();
  } catch (const UnreadableReply& problem) {
    return drop(Message::Name() + ": " + problem.what());
  }
  return true;
}

using Deliveries = std::unordered_map<std::string, bool (*)(const WebSocketHandler&)>;

template <class... Messages>
Deliveries deliveriesOf() {
  return {{Messages::Name(), deliver<Messages>}...};
}

// A server can name nothing else.
const Deliveries& inbound() {
  static const Deliveries all =
      deliveriesOf<NormalConnect, NormalChat, NormalChatReport, SystemChat, BattleLog,  // the world chat
                   Connect, ClanChat, ClanMacroChat, ClanEventChat, ExitMember,         // the clan's
                   ConquestLogin, ConquestCreate, ConquestJoin, ConquestInvite, ConquestInviteJoin, ConquestReady,
                   ConquestSecret, ConquestMandate, ConquestExile, ConquestExit, ConquestMacroChat, ConquestGame,
                   ConquestBattle, ConquestWounds, ConquestBattleEnd, ConquestSignal, ConquestActionPoint,
                   ConquestResult>();
  return all;
}

}  // namespace

bool WebSocketHandler::handle() const {
  const auto delivery = H ? inbound().find(*H) : inbound().end();
  return delivery == inbound().end() ? drop("it names no message") : delivery->second(*this);
}
