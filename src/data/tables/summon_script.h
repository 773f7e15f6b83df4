// The bosses of raids: how they fight, their parts, and the weather of their arena.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/tables/table.h"
#include "data/tables/stage_data_script.h"

// A part of a boss that can be destroyed.
class SummonPartInfo {
 public:
  // SKILL_CHANGE: the boss switches to its other additional skill
  enum class PART_DEATH_EFFECT { NONE = 0, SKILL_CHANGE = 1 };
  enum class PART_DEATH_DIRECTION { NONE = 0, REMOVE_PART = 1 };  // REMOVE_PART: the part disappears
  enum class PART_DEATH_DROP_RISE { NONE = 0, UP = 1 };           // UP: destroying the part increases the loot

  int partId = 0;      // id of the part's unit; 0: there is no such part
  int skillIndex = 0;  // skill that the boss uses with this part; 0: none
  PART_DEATH_EFFECT deathEffect = PART_DEATH_EFFECT::NONE;
  PART_DEATH_DIRECTION deathDirection = PART_DEATH_DIRECTION::NONE;
  PART_DEATH_DROP_RISE deathDropRise = PART_DEATH_DROP_RISE::NONE;
  std::string deathEffectTemplate;  // effect when the part is destroyed; "0": none

  void read(Cells& row);
};

class SummonScript : public Table<SummonScript> {
 public:
  enum DAY_WEEK : int { RANDOM = 0, MONDAY = 1, TUESDAY = 2, WEDNESDAY = 3, THURSDAY = 4, FRYDAY = 5 };
  enum BATTLE_TYPE : int { MANUAL_TYPE = 0, COMMON_TYPE = 1, STATUE_TYPE = 2 };
  enum LIGHT : int { NONE = 0, DARK = 1 };
  // A step of the boss's pattern. ERROR: unknown word in the table.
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

  int id = 0;  // id of the boss's unit
  DAY_WEEK dayWeek = RANDOM;
  BATTLE_TYPE kind = MANUAL_TYPE;
  std::vector<PATTERN> patterns;           // repeated in this order
  std::vector<SummonPartInfo> partsInfos;  // always five; unused ones are at the end
  StageDataScript::ENV envKind = StageDataScript::NONE;
  float envValue = 1;  // factor for the values that the weather reduces
  LIGHT light = NONE;

  std::vector<int> units() const;  // ids of the boss's core and its parts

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
