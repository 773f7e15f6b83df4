#include "net/nets.h"

#include <algorithm>
#include <optional>

#include "community/chat/chatting_popup_manager.h"
#include "community/clan/clan_data.h"
#include "core/ui/ui_define.h"
#include "engine/net/address.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "net/credentials.h"
#include "net/web_socket_agent.h"

using namespace engine;

namespace {

std::optional<WebSocketAgent> gameChatting, clanChatting, conquest;

// Returns the URL of a web socket. Sockets of the game server use its host and its encryption. Empty if a third-party
// server names another server.
std::string urlOf(const std::string& address) {
  const std::string& server = UIDefine::GAME_SERVER_URL;
  const std::optional<http::Address> to = http::Address::read("http://" + address), asked = http::Address::read(server);
  if (to && asked && to->isItself(*asked))
    return "ws" + server.substr(4, server.size() - 5) + to->path + (to->query.empty() ? "" : "?" + to->query);
  return Credentials().thirdPartyServer().empty() ? "ws://" + address : "";
}

// Returns the agent, and creates it at the first use. With an empty URL it never opens.
WebSocketAgent& made(std::optional<WebSocketAgent>& agent, const std::string& address) {
  return agent ? *agent : agent.emplace(urlOf(address));
}

}  // namespace

WebSocketAgent& Nets::GAME_CHATTING() { return made(gameChatting, ChattingPopupManager::Instance()->chatAddress); }
WebSocketAgent& Nets::CLAN_CHATTING() { return made(clanChatting, ClanData::Instance()->chatAddress); }
WebSocketAgent& Nets::CONQUEST() { return made(conquest, ConquestPartyManager::Instance()->Adress); }

bool Nets::IsOpenGameChatting() { return gameChatting && gameChatting->IsOpen(); }
bool Nets::IsOpenClanChatting() { return clanChatting && clanChatting->IsOpen(); }

Sequence Nets::keepOpen(bool (*isOpen)(), std::function<void()> connect) {
  constexpr float shortest = 5, longest = 60;  // seconds
  for (float pause = shortest;;) {
    co_await realSeconds(pause);
    pause = isOpen() ? shortest : std::min(2 * pause, longest);
    if (!isOpen()) connect();
  }
}

void Nets::ResetGameChatting() { gameChatting.reset(); }
void Nets::ResetClanChatting() { clanChatting.reset(); }
void Nets::ResetConquest() { conquest.reset(); }

// Also closes the conquest's socket, which would otherwise stay logged in as the last player.
void Nets::Reset() {
  ResetGameChatting();
  ResetClanChatting();
  ResetConquest();
}
