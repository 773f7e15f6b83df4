// Leads new players through the game. So far it only knows which tutorials they have seen.
#pragma once

#include <algorithm>

#include "core/singleton.h"
#include "engine/base/fields.h"
#include "tutorial/tutorial_script.h"

// As the login tells it.
struct TutorialInfo {
  std::vector<int> play_tutorial;  // the next step of each one that is under way
  std::vector<TutorialScript::SORT> complete_tutorial;
  FIELDS(play_tutorial, complete_tutorial)
};

class TutorialManager : public Singleton<TutorialManager> {
  COMPONENT(TutorialManager, Singleton<TutorialManager>)

  static inline TutorialInfo tutorialInfo;
  bool isPlay = false;
  bool isPause = false;       // waits for another scene
  bool IsReloadNeed = false;  // the overlay is to be built anew when this becomes active

  bool isCompleteTutorialSort(TutorialScript::SORT sort) const {
    return std::ranges::count(tutorialInfo.complete_tutorial, sort) > 0;
  }
  bool isPlayTutorial() const { return isPlay; }  // it holds the screen
  int GetSync() const { return -1; }              // 0 to 2: the step shows another grade of sync
  int getActiveTutorialID() const { return 0; }   // the next step; 0: none
  void goTutorialIndex(int /*id*/) {}
  void goTutorialNext() {}
  void close(bool /*immediately*/) { isPlay = false; }
};
