// One road of the tour: the script that visits a feature as a player does. Each is a file of roads/, and registers
// itself:
//
//   void play(TourDriver& player) {
//     player.arrive(prepared::rich());
//     player.go("Menu/Shop").look("shelves");
//   }
//   const TourScript road(TourScript::Shop, "store", play);
#pragma once

#include <string_view>
#include <vector>

#include "tour/tour_process.h"

class TourScript {
 public:
  // The order of the tour. Within a chapter, scripts go by their names.
  enum Chapter { Start, Tutorial, Lobby, Heroes, World, Battle, Rewards, League, WarIsland, Shop, Community, Tools };

  TourScript(Chapter itsChapter, std::string_view itsName, void (*itsSteps)(TourDriver&),
             TourProcess::Server itsServer = TourProcess::Own);
  TourScript(const TourScript&) = delete;

  static std::vector<const TourScript*> all();

  const Chapter chapter;
  const std::string_view name;
  void (*const play)(TourDriver&);
  const TourProcess::Server server;
};
