// For developers: an object that carries it connects to the world chat as soon as it is made, without a lobby.
#include "core/base/game_object.h"
#include "net/nets.h"
#include "net/web_socket_agent.h"

namespace {

struct WebSocketTest : engine::Component {
  LOCAL_COMPONENT(WebSocketTest, engine::Component)
  void onCreated() override { Nets::GAME_CHATTING().Open(); }
};

}  // namespace
