// The conditions of missions, lessons and research goals, as a list with the player's progress. The rows of their
// tables create it from a record of achievements (data/player/feats.h). The server pays rewards by it, and the client
// displays it.
#pragma once

#include <algorithm>
#include <initializer_list>
#include <iterator>
#include <vector>

inline constexpr int stagesToMaster = 10;  // a challenge is mastered once it is won in so many stages

enum class Feat {
  // Battles
  World,
  League,
  LeagueKills,
  LeagueFirsts,
  LeagueBoxes,
  Defence,
  Summon,
  Conquest,
  ConquestMissions,
  ConquestHidden,
  // Best results in battles
  Stage,
  Challenge,
  LeagueGrade,
  DefenceRound,
  SummonGrade,
  ConquestGrade,

  Sync,
  School,  // the player has started the lessons, see `firstLesson`
  Hero,
  // Owned, or split
  Mod,
  Item,
  Spray,
  Skin,
  Amount,  // named by the goal's own text: gold, opened balls, battles of the day
};

struct Progress {
  Feat what;
  int needed = 0, reached = 0;
  int of = 0;  // id of the hero, or rank of the things owned or split

  bool isReached() const { return reached >= needed; }
  bool operator==(const Progress&) const = default;
};

inline bool areReached(const std::vector<Progress>& goals) { return std::ranges::all_of(goals, &Progress::isReached); }

// Adds goals to the list, without those that are needed 0 times.
inline void ask(std::vector<Progress>& goals, std::initializer_list<Progress> more) {
  std::ranges::copy_if(more, std::back_inserter(goals), [](const Progress& goal) { return goal.needed > 0; });
}
