// One road of the tour: a script that visits a feature as a player would. Each is in a file of roads/ and registers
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
  // Chapters in the order of the tour. Within a chapter, scripts are sorted by name.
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
