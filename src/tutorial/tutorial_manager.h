// Leads new players through the game. So far it only knows which tutorials they have seen.
#pragma once

#include <algorithm>

#include "core/singleton.h"
#include "engine/base/event.h"
#include "tutorial/tutorial_info.h"

class TutorialManager : public Singleton<TutorialManager> {
  COMPONENT(TutorialManager, Singleton<TutorialManager>)

  static inline TutorialInfo tutorialInfo;
  bool isPlay = false;
  bool isPause = false;       // waits for another scene
  bool IsReloadNeed = false;  // the overlay is to be built anew when this becomes active

  static void setTutorialInfo(const TutorialInfo& info) { tutorialInfo = info; }
  bool IsEventTutorialPlaying() const { return isCompleteTutorialSort(TutorialScript::SORT::FIRST_LOGIN); }
  void SetActiveTutorialID(int nowID, int nextID);  // 0: that tutorial is no longer under way
  void EndTutorialLogin();
  void EndTutorial() {}  // that of the present step
  bool isCompleteTutorialSort(TutorialScript::SORT sort) const {
    return std::ranges::count(tutorialInfo.complete_tutorial, sort) > 0;
  }
  bool isPlayTutorial() const { return isPlay; }  // it holds the screen
  int GetSync() const { return -1; }              // 0 to 2: the step shows another grade of sync
  int getActiveTutorialID() const { return 0; }   // the next step; 0: none
  int getTutorialID() const { return 0; }         // the present one
  void goTutorialIndex(int /*id*/) {}
  void goTutorialNext() {}
  void goGuideTutorialSort(TutorialScript::SORT, const std::vector<std::string>& /*paramList*/) {}
  void CheckEventTutorial(TutorialScript::SORT) {}
  void goEventTutorial() {}
  bool IsFirstLoginTutorialEnd() const { return IsEventTutorialPlaying(); }
  engine::Event<> ActionGoImageUpdate;  // the first tutorial has ended
  void close(bool /*immediately*/) { isPlay = false; }
};
