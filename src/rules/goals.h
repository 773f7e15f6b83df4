// What missions, lessons and research goals ask for, in a list that tells how far a player is. The rows of their tables
// write it from a record of feats (data/player/feats.h); the server pays by it, and the client puts it into words.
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
  // The best in them
  Stage,
  Challenge,
  LeagueGrade,
  DefenceRound,
  SummonGrade,
  ConquestGrade,

  Sync,
  School,  // has begun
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
  int of = 0;  // the hero, or the rank of what is owned or split

  bool isReached() const { return reached >= needed; }
  bool operator==(const Progress&) const = default;
};

inline bool areReached(const std::vector<Progress>& goals) { return std::ranges::all_of(goals, &Progress::isReached); }

// What is needed 0 times isn't asked for and stays out of the list.
inline void ask(std::vector<Progress>& goals, std::initializer_list<Progress> more) {
  std::ranges::copy_if(more, std::back_inserter(goals), [](const Progress& goal) { return goal.needed > 0; });
}
