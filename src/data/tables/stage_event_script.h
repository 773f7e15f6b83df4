// Scripted events in battles: talks with portraits, speech bubbles, sounds, and units that enter, leave and act.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"
#include "data/tables/talk_frame.h"

class StageEventScript : public Table<StageEventScript> {
 public:
  enum class SORT { WORLD = 1, DEFENCE = 2, ALL = 3 };
  enum class DEFENCE_KIND { BUFF_SELECT_START = 0, WAVE_EVENT = 1, NONE2 = 2, NONE3 = 3 };
  // When the event happens within a section of the battlefield.
  enum class SECTION_KIND {
    START_FIRST_HERO = 0,
    END = 1,
    LOW_HP_BOSS = 2,
    DIE_BOSS = 3,
    START_FIRST_HERO_IN_BATTLE = 4,
    START_LAST_MOB_APPEAR = 5,
  };
  enum class DIRECTION_KIND { NO = 0, MSG = 1, SOUND = 2, SCREEN = 3, MSG_AND_SCREEN = 4 };
  // INVALID: there are no more events.
  enum class DESCRIPTION_KIND { INVALID = -1, NORMAL = 0, BUBBLE = 1, FADE_OUT = 2 };
  enum class SCREEN_DIRECTION {
    NO = 0,
    ENTER = 1,
    OUT_DESTORY = 2,
    POS_TO_NEXT_SECTION = 3,
    PREV_TO_NEXT_SECTION = 4,
    LEFT_PREV_TO_NEXT_SECTION_AND_MSG = 5,
    ENTER_AT_BOSS_POS = 6,
    RIGHT_PREV_TO_NEXT_SECTION_AND_MSG = 7,
    ENTER_AT_PREV = 8,
    ENTER_AT_NEXT = 9,
    CENTER_LEFT_PREV_TO_NEXT_SECTION_AND_MSG = 10,
    CENTER_RIGHT_PREV_TO_NEXT_SECTION_AND_MSG = 11,
    EDGE_LEFT_PREV_TO_NEXT_SECTION_AND_MSG = 12,
    EDGE_RIGHT_PREV_TO_NEXT_SECTION_AND_MSG = 13,
    PLAY_CHAIN_ATTACK = 99,
    ZOOM_IN = 100,
    ZOOM_OUT = 101,
    SKILL_PLAY = 102,
  };

  int ID = 0;
  SORT sort = SORT::WORLD;
  DEFENCE_KIND defence_kind = DEFENCE_KIND::BUFF_SELECT_START;
  int defence_buff_id = 0;
  int MAIN_STAGE = 0;
  int SUB_STAGE = 0;
  int SECTION = 0;
  SECTION_KIND section_kind = SECTION_KIND::START_FIRST_HERO;
  DIRECTION_KIND direction_kind = DIRECTION_KIND::NO;

  // The speakers: names of portraits; "0": nobody; "1": the player.
  std::string character_left, character_left_name;
  int character_left_alpha = 0;
  std::string character_right, character_right_name;
  int character_right_alpha = 0;
  TalkFrame description_type = TalkFrame::NONE;
  std::vector<std::string> descriptions;  // lines, of which one is chosen at random
  int description_cycle = 0;              // seconds between two lines of a bubble; 0: it keeps the first
  DESCRIPTION_KIND description_kind = DESCRIPTION_KIND::NORMAL;
  int isLock = 0;

  std::string sound_id;
  int sound_probability = 0;  // percent

  SCREEN_DIRECTION screen_direction = SCREEN_DIRECTION::NO;
  float screen_direction_speed = 0;
  // Ids of units. Directions named TO_NEXT_SECTION use all of them, the others at most the first.
  std::vector<std::string> screen_direction_value;
  int screen_direction_value2 = 0;  // for SKILL_PLAY: the skill's index

  using Events = std::vector<TableRow<StageEventScript>>;
  using Group = std::vector<int>;

  static void GetAllCurrentEvents(int stage, int subStage, Events& events);
  static TableRow<StageEventScript> FindDefenceEvent(DEFENCE_KIND kind, int buff_id);
  static TableRow<StageEventScript> FindDefenceWaveEvent(DEFENCE_KIND kind, int id);
  // Returns the groups of units that act in a part of a stage, so that they can be loaded before it starts. Some ids
  // may not exist, because rows with SKILL_PLAY yield the skill's index.
  static std::vector<Group> FindHeros(int stage, int subStage);
  static bool checkExistEventHeroSet(const std::vector<Group>& groups, const Group& group);
  static Group setEventHeroList(const std::vector<std::string>& ids);
  static Group setEventHeroList(int id) { return {id}; }
  // Returns the direction for the other side, as left and right are used at the same time; NO if there is none.
  static SCREEN_DIRECTION GetSameTimeDirection(SCREEN_DIRECTION direction);

  void read(Cells& row);
};
