// The librarian's board: the first lesson with its guide and reward, then a goal that is reached and one that isn't.
#include "tools/tour/pupil.h"
#include "tools/tour/road.h"

namespace {

void learn(Traveller& player) {
  player.go("ClickSchoolButton").look("first-visit").go("mainMenu/Learning");
  followTutorial(player.app());
  player.go("Lesson1", 3).look("lesson").go("studyButton");
  followTutorial(player.app(), [&](int step) { player.look("step-" + std::to_string(step)); });
  player.wait(3).look("learnt").back(1.5f).look("more-to-learn").go("ToGroups").look("groups");
}

void reachGoals(Traveller& player) {
  player.go("mainMenu/Victory").go("Lesson101", 3).look("goal-reached").go("studyButton", 0.4f).look("reward");
  player.wait(4).back(1.5f).go("ToGroups").go("mainMenu/Collect").go("Lesson202", 3).look("goal-ahead");
}

void travel(Traveller& player) {
  player.arrive(prepared::stagesCompleted(1));
  learn(player);
  reachGoals(player);
}

const Road road(Road::Tutorial, "lessons", travel);

}  // namespace
