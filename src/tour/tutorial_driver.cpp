#include "tour/tutorial_driver.h"

#include <stdexcept>

#include "engine/app/app.h"
#include "engine/ui/press.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

namespace {

// In seconds.
constexpr float longestWait = 400;
constexpr float glance = 0.6f;

TutorialManager& tutorial() { return *TutorialManager::Instance(); }
bool isChoice() { return TutorialScript::GET(tutorial().getTutorialID())->left_hero != 0; }

void touch(std::string_view path) {
  if (const std::string problem = press(path); !problem.empty())
    throw std::runtime_error("step " + std::to_string(tutorial().getTutorialID()) + ": " + problem);
}

void await(App& app, const std::function<bool()>& condition) {
  if (!app.runUntil(condition, longestWait))
    throw std::runtime_error("the tutorial is stuck at step " + std::to_string(tutorial().getTutorialID()));
}

}  // namespace

bool awaitStep(App& app) {
  await(app,
        [] { return !tutorial().isPlayTutorial() || (!tutorial().isPlay && (!tutorial().isPause || isChoice())); });
  app.runFor(glance);
  return tutorial().isPlayTutorial();
}

void completeStep(App& app) {
  const int step = tutorial().getTutorialID();
  if (isChoice()) {
    touch("LeftHeroImage");
    touch("OkButton");
  } else if (findShown("ClickPoint")) {
    touch("ClickPoint");
  } else if (findShown("FocusArea")) {
    touch("FocusArea");
  } else {  // the step waits for a mod to be equipped
    touch("Tile 0");
    touch("Tile 0");
    touch("YesButton");
  }
  await(app, [step] { return tutorial().getTutorialID() != step || !tutorial().isPlayTutorial(); });
}

void followTutorial(App& app, const std::function<void(int)>& atEachStep) {
  while (awaitStep(app)) {
    if (atEachStep) atEachStep(tutorial().getTutorialID());
    completeStep(app);
  }
}
