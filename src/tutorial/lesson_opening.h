// What opens lessons: the same for the client's player and for an account of the server.
#pragma once

#include <algorithm>
#include <set>
#include <vector>

#include "tutorial/click_school_script.h"

struct Pupil {
  std::set<int> waiting;                        // lessons behind one whose reward isn't taken
  std::set<int> stages;                         // the completed ones
  std::vector<TutorialScript::SORT> tutorials;  // those that are over
  bool hasMissionsOfTheWorld = false;
  int highestRank = 0, highestRankAndTech = 0;  // of a hero; of the second the lower counts

  void takesLater(const ClickSchoolScript& lesson) { waiting.insert(lesson.nextIDs.begin(), lesson.nextIDs.end()); }
  void leads(int rank, int tech) {
    highestRank = std::max(highestRank, rank);
    highestRankAndTech = std::max(highestRankAndTech, std::min(rank, tech));
  }
};

bool isOpenTo(const Pupil& pupil, int lesson, ClickSchoolScript::OPEN_SORT condition);
