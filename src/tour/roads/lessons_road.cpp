// Lessons: the first three with their guides and rewards, then a goal that is reached and one that isn't.
#include "tour/tour_script.h"
#include "tour/tutorial_driver.h"

namespace {

// Takes a picture at each step of a guide and names it after the step's number, for example
// "step-3" for step 3.
void follow(TourDriver& player) {
  followTutorial(player.app(), [&](int step) { player.look("step-" + std::to_string(step)); });
}

// The guide to the school itself is followed without pictures. Each lesson ends with back(), which
// returns to the list where the next one is chosen, and ToGroups finally leads to the groups that
// reachGoals() needs.
void learn(TourDriver& player) {
  player.go("ClickSchoolButton").look("first-visit").go("mainMenu/Learning");
  followTutorial(player.app());
  player.go("Lesson1", 3).look("lesson").go("studyButton");
  follow(player);
  player.wait(3).look("learnt").back(1.5f).look("more-to-learn");
  for (const std::string lesson : {"Lesson20", "Lesson21"}) {
    player.go(lesson, 3).go("studyButton");
    follow(player);
    player.wait(4).look(lesson + "-learnt").back(1.5f);
  }
  player.go("ToGroups").look("groups");
}

// No battle is fought on this road, so the goal in Victory can only be reached through the account
// that play() prepares.
void reachGoals(TourDriver& player) {
  player.go("mainMenu/Victory").go("Lesson101", 3).look("goal-reached").go("studyButton", 0.4f).look("reward");
  player.wait(4).back(1.5f).go("ToGroups").go("mainMenu/Collect").go("Lesson202", 3).look("goal-ahead");
}

void play(TourDriver& player) {
  player.arrive(prepared::stagesCompleted(1) + prepared::owning(Goods().AddMod(101).AddMod(102)));
  learn(player);
  reachGoals(player);
}

const TourScript road(TourScript::Tutorial, "lessons", play);

}  // namespace
