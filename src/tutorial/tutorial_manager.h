// Leads new players through the game. So far it has no steps.
#pragma once

#include "core/singleton.h"

class TutorialManager : public Singleton<TutorialManager> {
  COMPONENT(TutorialManager, Singleton<TutorialManager>)

  bool isPlay = false;
  bool isPause = false;       // waits for another scene
  bool IsReloadNeed = false;  // the overlay is to be built anew when this becomes active

  bool isPlayTutorial() const { return isPlay; }  // it holds the screen
  int GetSync() const { return -1; }              // 0 to 2: the step shows another grade of sync
  int getActiveTutorialID() const { return 0; }   // the next step; 0: none
  void goTutorialIndex(int /*id*/) {}
  void goTutorialNext() {}
  void close(bool /*immediately*/) { isPlay = false; }
};
