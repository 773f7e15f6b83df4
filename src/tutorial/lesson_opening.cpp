#include "tutorial/lesson_opening.h"

bool isOpenTo(const Pupil& pupil, int lesson, ClickSchoolScript::OPEN_SORT condition) {
  using enum ClickSchoolScript::OPEN_SORT;
  using Tutorial = TutorialScript::SORT;
  const auto isOver = [&](Tutorial tutorial) { return std::ranges::count(pupil.tutorials, tutorial) > 0; };
  switch (condition) {
    case NONE: return true;
    case BEFORE_ID: return !pupil.waiting.contains(lesson);
    case WORLD_1_CLEAR: return pupil.stages.contains(1);
    case WORLD_2_CLEAR: return pupil.stages.contains(2);
    case HERO_RANK_30: return pupil.highestRank >= 30;
    case HERO_RANK_TECH_30: return pupil.highestRankAndTech >= 30;
    case HERO_RANK_TECH_50: return pupil.highestRankAndTech >= 50;
    case TUTORIAL_10_COMPLETE: return isOver(Tutorial::FIRST_CLAN_VIEW);
    case TUTORIAL_6_COMPLETE: return isOver(Tutorial::FIRST_DEFENCE_VIEW);
    case TUTORIAL_7_COMPLETE: return isOver(Tutorial::FIRST_SUMMON_VIEW);
    case TUTORIAL_80_COMPLETE: return pupil.hasMissionsOfTheWorld && isOver(Tutorial::WORLD_PLAY_100);
    default: return false;
  }
}
