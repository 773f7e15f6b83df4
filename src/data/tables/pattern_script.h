// The patterns of behaviour, which determine whom a unit attacks.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "core/tables/table.h"

// Pairs a condition with a target and an action. The class only holds and describes this choice;
// it doesn't evaluate it.
class PatternScript : public Table<PatternScript> {
 public:
  enum class CONDITION { NONE = 0, ALL = 1 };
  // The values have a gap before DELAY, so they don't suit an array index.
  enum class ACTION { NONE = 0, NORMAL_ATTACK = 1, DELAY = 101 };
  // Values are written out, so moving a line doesn't change its number. Keep existing numbers and
  // give a new target an unused one. INVALID is distinct from NONE, the default of a row.
  enum class TARGET {
    INVALID = -1,
    NONE = 0,
    SELF = 1,
    ENEMY_CLOSEST = 2,
    ENEMY_MAX_HP_HIGH = 3,
    ENEMY_CURRENT_HP_HIGH = 4,
    ENEMY_MOVE_SPEED_HIGH = 5,
    ENEMY_MOVE_SPEED_LOW = 6,
    ENEMY_ATK_SPEED_HIGH = 7,
    ENEMY_ATK_SPEED_LOW = 8,
    ENEMY_ATK_DAMAGE_HIGH = 9,
    ENEMY_ATK_DAMAGE_LOW = 10,
    ENEMY_ATK_BASE_DEF_HIGH = 11,
    ENEMY_ATK_BASE_DEF_LOW = 12,
    ENEMY_MAN = 13,
    ENEMY_WOMAN = 14,
    ENEMY_RANDOM_FOR_FIVE_DISTANCE = 15,
    ENEMY_ATK_TYPE_MELEE = 16,
    ENEMY_ATK_TYPE_RANGE = 17,
    ENEMY_CURRENT_HP_LOW = 18,
    ENEMY_BOSS = 19,
    ENEMY_FIRST_ATTACK = 20,
    ENEMY_HAS_ITEM = 21,
    BOMB = 22,
    ENEMY_BASE_ATK_HIGH = 23,
    ENEMY_HELP_TEAM = 24,
    ENEMY_TOGETER_ATTACK = 25,
    ENEMY_BASE_ATK_LOW = 26,
  };

  // Also the suffix of texts and sprite: pattern 3 uses PATTERN_NAME_3, PATTERN_DESC_3 and
  // pattern/pattern_3.
  int id = 0;
  CONDITION condition = CONDITION::NONE;  // when the pattern applies
  TARGET target = TARGET::NONE;
  ACTION action = ACTION::NONE;

  std::string GetName() const;
  std::string GetDesc() const;
  engine::Ref<engine::Sprite> GetImage() const;

  void read(Cells& row);
};
