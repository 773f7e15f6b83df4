// Lessons: the first one with its guide and reward, then a goal that is reached and one that isn't.
#include "tour/tour_script.h"
#include "tour/tutorial_driver.h"

namespace {

void learn(TourDriver& player) {
  player.go("ClickSchoolButton").look("first-visit").go("mainMenu/Learning");
  followTutorial(player.app());
  player.go("Lesson1", 3).look("lesson").go("studyButton");
  followTutorial(player.app(), [&](int step) { player.look("step-" + std::to_string(step)); });
  player.wait(3).look("learnt").back(1.5f).look("more-to-learn").go("ToGroups").look("groups");
}

void reachGoals(TourDriver& player) {
  player.go("mainMenu/Victory").go("Lesson101", 3).look("goal-reached").go("studyButton", 0.4f).look("reward");
  player.wait(4).back(1.5f).go("ToGroups").go("mainMenu/Collect").go("Lesson202", 3).look("goal-ahead");
}

void play(TourDriver& player) {
  player.arrive(prepared::stagesCompleted(1));
  learn(player);
  reachGoals(player);
}

const TourScript road(TourScript::Tutorial, "lessons", play);

}  // namespace
