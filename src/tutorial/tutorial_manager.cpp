#include "tutorial/tutorial_manager.h"

REGISTER(TutorialManager)

void TutorialManager::SetActiveTutorialID(int nowID, int nextID) {
  std::vector<int>& pending = tutorialInfo.play_tutorial;
  const auto step = std::ranges::find(pending, nowID);
  if (step == pending.end()) return;
  if (nextID == 0)
    pending.erase(step);
  else
    *step = nextID;
}

void TutorialManager::EndTutorialLogin() {
  tutorialInfo.complete_tutorial.push_back(TutorialScript::SORT::FIRST_LOGIN);
  SetActiveTutorialID(TutorialScript::LAST_TUTORIAL_ID(), 0);
}
