#include "tutorial/lesson_opening.h"

bool isOpenTo(const PlayerProgress& player, int lesson, ClickSchoolScript::OPEN_SORT condition) {
  using enum ClickSchoolScript::OPEN_SORT;
  using Tutorial = TutorialScript::SORT;
  const auto isOver = [&](Tutorial tutorial) { return std::ranges::count(player.tutorials, tutorial) > 0; };
  switch (condition) {
    case NONE: return true;
    case BEFORE_ID: return !player.waiting.contains(lesson);
    case WORLD_1_CLEAR: return player.stages.contains(1);
    case WORLD_2_CLEAR: return player.stages.contains(2);
    case HERO_RANK_30: return player.highestRank >= 30;
    case HERO_RANK_TECH_30: return player.highestRankAndTech >= 30;
    case HERO_RANK_TECH_50: return player.highestRankAndTech >= 50;
    case TUTORIAL_10_COMPLETE: return isOver(Tutorial::FIRST_CLAN_VIEW);
    case TUTORIAL_6_COMPLETE: return isOver(Tutorial::FIRST_DEFENCE_VIEW);
    case TUTORIAL_7_COMPLETE: return isOver(Tutorial::FIRST_SUMMON_VIEW);
    case TUTORIAL_80_COMPLETE: return player.hasMissionsOfTheWorld && isOver(Tutorial::WORLD_PLAY_100);
    default: return false;
  }
}
