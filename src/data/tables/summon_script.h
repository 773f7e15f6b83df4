// The summon bosses: how they fight, which parts they are made of, and the weather of their arena.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/tables/table.h"
#include "data/tables/stage_data_script.h"

// One part of a boss that can be destroyed.
class SummonPartInfo {
 public:
  enum class PART_DEATH_EFFECT { NONE = 0, SKILL_CHANGE = 1 };    // the boss goes over to its other additional skill
  enum class PART_DEATH_DIRECTION { NONE = 0, REMOVE_PART = 1 };  // the part vanishes
  enum class PART_DEATH_DROP_RISE { NONE = 0, UP = 1 };           // the player is told that it is worth the trouble

  int partId = 0;      // its unit; 0: there is no such part
  int skillIndex = 0;  // the skill that the boss does with it; 0: none
  PART_DEATH_EFFECT deathEffect = PART_DEATH_EFFECT::NONE;
  PART_DEATH_DIRECTION deathDirection = PART_DEATH_DIRECTION::NONE;
  PART_DEATH_DROP_RISE deathDropRise = PART_DEATH_DROP_RISE::NONE;
  std::string deathEffectTemplate;  // is shown when it is destroyed, "0" for none

  void read(Cells& row);
};

class SummonScript : public Table<SummonScript> {
 public:
  enum DAY_WEEK : int { RANDOM = 0, MONDAY = 1, TUESDAY = 2, WEDNESDAY = 3, THURSDAY = 4, FRYDAY = 5 };
  enum BATTLE_TYPE : int { MANUAL_TYPE = 0, COMMON_TYPE = 1, STATUE_TYPE = 2 };
  enum LIGHT : int { NONE = 0, DARK = 1 };
  // What a boss does next.
  enum PATTERN : int {
    ERROR = -1,
    SKILL_0 = 0,
    SKILL_1 = 1,
    SKILL_2 = 2,
    SKILL_FIX = 3,
    SKILL_SELECT = 4,
    SKILL_RANDOM = 5,
    MOVE = 6,
    RIGHT_45 = 7,
    RIGHT_90 = 8,
    RIGHT_135 = 9,
    TURN = 10,
    LEFT_45 = 11,
    LEFT_90 = 12,
    LEFT_135 = 13,
  };
  static constexpr int PARTS_MAX = 5;

  int id = 0;  // also that of its unit
  DAY_WEEK dayWeek = RANDOM;
  BATTLE_TYPE kind = MANUAL_TYPE;
  std::vector<PATTERN> patterns;           // one after the other, then from the beginning
  std::vector<SummonPartInfo> partsInfos;  // always five; those that there aren't stand at the end
  StageDataScript::ENV envKind = StageDataScript::NONE;
  float envValue = 1;  // a factor on what the weather spoils
  LIGHT light = NONE;

  std::vector<int> units() const;  // its core's, then its parts'

  static std::vector<int> GET_KEY_ALL();
  static bool IsPartID(int id);
  static std::vector<PATTERN> SetPattern(const std::vector<std::string>& words);
  static PATTERN GetPatternEnum(std::string_view word);

  engine::Ref<engine::Sprite> GetImage() const;
  engine::Ref<engine::Sprite> GetButtonImage() const;

  void read(Cells& row);

 private:
  std::string picture() const;
};
