// Table of the lessons: goals that open as the player advances. Each has a reward that is paid once.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"
#include "data/tables/lesson_group.h"
#include "data/tables/tutorial_script.h"

struct Feats;
struct Progress;

class ClickSchoolScript : public Table<ClickSchoolScript> {
 public:
  // LEARNING lessons explain a part of the game and can be repeated. The others disappear when their reward is claimed.
  using SORT = LessonGroup;
  // The lesson's subject. The names are keys of texts.
  enum class TITLE {
    NONE = 0,
    WORLD = 1,
    LEAGUE = 2,
    SUMMON = 3,
    CONQUEST = 4,
    DEFENCE = 5,
    CHALLENGE = 6,
    HERO = 7,
    MOD = 8,
    ITEM = 9,
    SPRAY = 10,
    GOLD = 11,
    CHIP = 12,
    PlaceBall = 13,
    BALL_SUPER = 14,
    PlaceLeagueBox = 15,
    ATTENDANCE = 16,
    SUPPLIES = 17,
    DECOMPOSITION = 18,
    OVERCLOCK = 19,
    RESEARCH = 20,
    EXPLORATION = 21,
  };
  enum class OPEN_SORT {
    NONE = 0,
    BEFORE_ID = 1,  // the rewards of all lessons before this one are claimed
    WORLD_1_CLEAR = 10,
    WORLD_2_CLEAR = 11,
    HERO_RANK_30 = 20,
    HERO_RANK_TECH_30 = 21,
    HERO_RANK_TECH_50 = 22,
    TUTORIAL_10_COMPLETE = 50,
    TUTORIAL_6_COMPLETE = 51,
    TUTORIAL_7_COMPLETE = 52,
    TUTORIAL_8_COMPLETE = 53,   // never fulfilled, and not used by any lesson
    TUTORIAL_80_COMPLETE = 54,  // also requires that the world map's missions have begun
  };

  int id = 0;  // the school begins with lesson 1
  std::vector<OPEN_SORT> openSorts;
  SORT sort = SORT::NONE;
  TITLE title = TITLE::NONE;
  std::string name, desc;
  std::string startDesc, endDesc;  // the librarian's remarks when the lesson is first opened, and when it is done
  std::vector<int> nextIDs;        // 0: none
  TutorialScript::SORT tutorialSort = TutorialScript::SORT::NONE;  // the guide that explains a LEARNING lesson

  // Goals. 0 and "0": not required.
  int clearWorld = 0;           // id of a stage
  int clearChallengeWorld = 0;  // e.g. 103: the third challenge of ten stages
  std::vector<std::string> clearLeague;
  int clearSummonID = 0;  // id of the boss
  std::vector<std::string> clearSummonRank;
  std::vector<std::string> clearConquest;
  int clearDefence = 0;        // number of the round
  std::vector<int> getHeroID;  // heroes that the player must have had at any time
  const std::vector<int>& GetHeroIDs() const { return getHeroIDs; }
  std::vector<int> getHeroIDs;  // those of getHeroID that the tables know

  // What the player must own at present. Copies of the same mod, item, spray or skin count as one.
  int normalMod = 0, rareMod = 0, legendaryMod = 0, superMod = 0;
  int normalItem = 0, rareItem = 0, legendaryItem = 0;
  int legendaryItemGrade = 0;  // 0: any
  int normalSpray = 0, rareSpray = 0, legendarySpray = 0;
  int rareSkin = 0, legendarySkin = 0;
  int gold = 0, chip = 0;

  // What the player must have done so far.
  int ballOpen = 0, ballSuperOpen = 0, leagueBoxOpen = 0;
  int attendance = 0, supplyBoxBreak = 0;
  int normalModSplit = 0, rareModSplit = 0, legendaryModSplit = 0;
  int normalItemSplit = 0, rareItemSplit = 0;
  int normalSpraySplit = 0, rareSpraySplit = 0;
  int superModMix = 0, heroMix = 0, legendaryItemMix = 0;
  int overClockFail = 0;
  int modResearch = 0, itemResearch = 0;
  int exploration = 0, explorationHistory = 0, explorationMyth = 0, explorationLiterature = 0;

  int rewardGold = 0, rewardChip = 0, rewardBall = 0, rewardBallSuper = 0;

  using Table::GET_LIST;
  static std::vector<TableRow<ClickSchoolScript>> GET_LIST(SORT sort);
  static const std::vector<TableRow<ClickSchoolScript>>& GetIDList() { return GET_LIST(); }

  // Returns the player's progress in each goal. `progressText` depends on their order.
  std::vector<Progress> progress(const Feats& feats) const;

  // These refer to the client's player.
  bool IsOpen() const;
  bool CheckOpenSort(OPEN_SORT condition) const;
  bool IsComplete() const;

  bool IsNextID(int lesson) const;
  bool IsGuideTutorialType() const { return sort == SORT::LEARNING; }

  void read(Cells& row);
};
