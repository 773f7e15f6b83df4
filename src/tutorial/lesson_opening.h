// What the conditions for opening a lesson depend on; filled from the client's player or from an account of the server.
#pragma once

#include <algorithm>
#include <set>
#include <vector>

#include "tutorial/click_school_script.h"

struct PlayerProgress {
  std::set<int> waiting;                        // ids of lessons that follow one with an unclaimed reward
  std::set<int> stages;                         // ids of the completed stages
  std::vector<TutorialScript::SORT> tutorials;  // completed tutorials
  bool hasMissionsOfTheWorld = false;
  int highestRank = 0, highestRankAndTech = 0;  // over all heroes; for highestRankAndTech a hero's lower level counts

  void addFollowingLessons(const ClickSchoolScript& lesson) {
    waiting.insert(lesson.nextIDs.begin(), lesson.nextIDs.end());
  }
  void addHero(int rank, int tech) {
    highestRank = std::max(highestRank, rank);
    highestRankAndTech = std::max(highestRankAndTech, std::min(rank, tech));
  }
};

bool isOpenTo(const PlayerProgress& player, int lesson, ClickSchoolScript::OPEN_SORT condition);
