// For developers: an object with this component connects to the world chat as soon as it is created, without a lobby.
#include "core/base/game_object.h"
#include "net/nets.h"
#include "net/web_socket_agent.h"

namespace {

struct WebSocketTest : engine::Component {
  LOCAL_COMPONENT(WebSocketTest, engine::Component)
  void onCreated() override { Nets::GAME_CHATTING().Open(); }
};

}  // namespace
