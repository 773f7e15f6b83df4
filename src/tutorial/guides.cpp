#include "tutorial/guides.h"

#include "tutorial/tutorial_manager.h"

bool hasSeen(Tutorial tutorial) { return TutorialManager::Instance()->isCompleteTutorialSort(tutorial); }

void guide(Tutorial tutorial, const std::vector<std::string>& texts) {
  TutorialManager::Instance()->goGuideTutorialSort(tutorial, texts);
}
