// The chat at a friend's server: the client asks about its key, and the connection is encrypted.
#include <algorithm>

#include "tools/tour/road.h"

namespace {

void travel(Traveller& player) {
  const std::vector<const Road*> roads = Road::all();
  (*std::ranges::find(roads, std::string_view("chat"), &Road::name))->travel(player);
}

const Road road(Road::Community, "friends-chat", travel, Road::Friends);

}  // namespace
