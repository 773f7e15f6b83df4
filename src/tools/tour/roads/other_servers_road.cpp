// The client is newer than the server that it plays at: home, the heroes, a battle and the conquest go on. At a
// friend's server it asks about the key, and speaks encrypted from then on.
#include <algorithm>

#include "tools/tour/road.h"

namespace {

// As at today's server.
template <const std::string_view& name>
void travel(Traveller& player) {
  const std::vector<const Road*> roads = Road::all();
  (*std::ranges::find(roads, name, &Road::name))->travel(player);
}

constexpr std::string_view lobby = "lobby", heroes = "heroes", world = "world", conquest = "conquest", chat = "chat";
const Road home(Road::Lobby, "older-server-lobby", travel<lobby>, Road::Older);
const Road team(Road::Heroes, "older-server-heroes", travel<heroes>, Road::Older);
const Road battle(Road::World, "older-server-world", travel<world>, Road::Older);
const Road party(Road::WarIsland, "older-server-conquest", travel<conquest>, Road::Older);
const Road encrypted(Road::Community, "friends-chat", travel<chat>, Road::Friends);

}  // namespace
