// The player's progress in the tutorials, as sent with the login.
#pragma once

#include <algorithm>
#include <vector>

#include "data/tables/tutorial_script.h"
#include "engine/base/fields.h"

struct TutorialInfo {
  std::vector<int> play_tutorial;  // the next step of each tutorial that is due or was started
  std::vector<TutorialScript::SORT> complete_tutorial;
  FIELDS(play_tutorial, complete_tutorial)

  bool isTutorialSort(TutorialScript::SORT sort) const { return std::ranges::count(complete_tutorial, sort) > 0; }
};
