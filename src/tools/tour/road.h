// One feature as a player comes to see it. Each road is a file of roads/, and makes itself known:
//
//   void travel(Traveller& player) {
//     player.arrive(prepared::rich());
//     player.go("Menu/Shop").look("shelves");
//   }
//   const Road road(Road::Shop, "store", travel);
#pragma once

#include <string_view>
#include <vector>

#include "tools/tour/traveller.h"

class Road {
 public:
  // The order of the tour. Within a chapter roads go by their names.
  enum Chapter { Start, Tutorial, Lobby, Heroes, World, Battle, Rewards, League, WarIsland, Shop, Community, Tools };

  enum Server { Own, Friends };  // a friend's is asked for by its key, and encrypted

  Road(Chapter itsChapter, std::string_view itsName, void (*itsWay)(Traveller&), Server itsServer = Own);
  Road(const Road&) = delete;

  static std::vector<const Road*> all();

  const Chapter chapter;
  const std::string_view name;
  void (*const travel)(Traveller&);
  const Server server;
};
