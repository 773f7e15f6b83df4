#include "tutorial/guides.h"

#include "tutorial/tutorial_manager.h"

bool hasSeen(Tutorial tutorial) { return TutorialManager::Instance()->isCompleteTutorialSort(tutorial); }

void guide(Tutorial tutorial, const std::vector<std::string>& texts) {
  TutorialManager::Instance()->goGuideTutorialSort(tutorial, texts);
}

bool isGuide(const TutorialScript& step) { return engine::nameOf(step.sort).starts_with("GUIDE_"); }

bool endGuide() {
  TutorialManager& tutorials = *TutorialManager::Instance();
  const TableRow<TutorialScript> step = TutorialScript::GET(tutorials.getTutorialID());
  if (!tutorials.isPlayTutorial() || !step || !isGuide(*step)) return false;
  tutorials.goSkip();
  return true;
}
