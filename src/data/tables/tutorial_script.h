// The steps of the tutorials: who says what, which part of the screen is highlighted, and what happens at the end of a
// step. The first step of a tutorial has the number of its SORT as id; further steps have ids from 100 on.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"
#include "data/tables/talk_frame.h"

class TutorialScript : public Table<TutorialScript> {
 public:
  enum class SKIP { PASS = 0, START = 1 };  // START: has no skip button; skipping stops here unless replay_Id is set
  // The tutorials. Those named GUIDE can be opened any time; the others are shown once.
  enum class SORT {
    NONE = 0,
    FIRST_LOGIN = 1,
    FIRST_JOE = 2,
    FIRST_JOE2 = 3,
    FIRST_WARISLAND = 4,
    WORLD_PLAY_3 = 5,
    FIRST_DEFENCE_VIEW = 6,
    FIRST_SUMMON_VIEW = 7,
    FIRST_CONQUEST_VIEW = 8,
    FIRST_COMPETITION_VIEW = 9,
    FIRST_CLAN_VIEW = 10,
    WORLD_PLAY_1 = 11,
    GUIDE_FIRST_JOE2 = 12,
    GUIDE_WORLD_PLAY_3 = 13,

    FIRST_CLICK_SCHOOL = 30,
    GUIDE_CLICK_SCHOOL_ID_1 = 31,
    GUIDE_CLICK_SCHOOL_ID_20 = 32,
    GUIDE_CLICK_SCHOOL_ID_21 = 33,
    GUIDE_CLICK_SCHOOL_ID_22 = 34,
    GUIDE_CLICK_SCHOOL_ID_40 = 35,
    GUIDE_CLICK_SCHOOL_ID_41 = 36,
    GUIDE_CLICK_SCHOOL_ID_42 = 37,
    GUIDE_CLICK_SCHOOL_ID_43 = 38,
    GUIDE_CLICK_SCHOOL_ID_60 = 39,
    GUIDE_CLICK_SCHOOL_ID_61 = 40,
    GUIDE_CLICK_SCHOOL_ID_62 = 41,
    GUIDE_CLICK_SCHOOL_ID_63 = 42,
    GUIDE_CLICK_SCHOOL_ID_64 = 43,
    GUIDE_CLICK_SCHOOL_ID_65 = 44,
    GUIDE_CLICK_SCHOOL_ID_66 = 45,
    GUIDE_CLICK_SCHOOL_ID_80 = 46,
    GUIDE_CLICK_SCHOOL_ID_100 = 47,
    GUIDE_CLICK_SCHOOL_ID_101 = 48,
    GUIDE_CLICK_SCHOOL_ID_120 = 49,
    GUIDE_CLICK_SCHOOL_ID_140 = 50,
    GUIDE_CLICK_SCHOOL_ID_160 = 51,
    GUIDE_CLICK_SCHOOL_ID_180 = 52,
    CLICK_SCHOOL_LEARNING_CLEAR = 53,
    GUIDE_CLICK_SCHOOL_STUDY_CLEAR = 54,
    GUIDE_CLICK_SCHOOL_ID_44 = 55,

    // Persons on the world map without a mission this week
    GUIDE_WORLD_WEEK_MISSION_NONE1 = 60,
    GUIDE_WORLD_WEEK_MISSION_NONE2 = 61,
    GUIDE_WORLD_WEEK_MISSION_NONE3 = 62,
    GUIDE_WORLD_WEEK_MISSION_NONE4 = 63,
    GUIDE_WORLD_WEEK_MISSION_NONE5 = 64,

    // A challenge was won in ten stages (101 to 109: first to ninth challenge); all stages are completed (100)
    WORLD_PLAY_101 = 71,
    WORLD_PLAY_102 = 72,
    WORLD_PLAY_103 = 73,
    WORLD_PLAY_104 = 74,
    WORLD_PLAY_105 = 75,
    WORLD_PLAY_106 = 76,
    WORLD_PLAY_107 = 77,
    WORLD_PLAY_108 = 78,
    WORLD_PLAY_109 = 79,
    WORLD_PLAY_100 = 80,

    GUIDE_WARISLAND_FELLOWSHIP_SUMMON_1 = 81,
    GUIDE_WARISLAND_FELLOWSHIP_SUMMON_2 = 82,
    GUIDE_WARISLAND_FELLOWSHIP_SUMMON_3 = 83,
    GUIDE_WARISLAND_FELLOWSHIP_DEFENCE_1 = 84,
    GUIDE_WARISLAND_FELLOWSHIP_DEFENCE_2 = 85,
    GUIDE_WARISLAND_FELLOWSHIP_DEFENCE_3 = 86,
    GUIDE_WARISLAND_FELLOWSHIP_CONQEST_COMPETITION_1 = 87,
    GUIDE_WARISLAND_FELLOWSHIP_CONQEST_COMPETITION_2 = 88,
    GUIDE_WARISLAND_FELLOWSHIP_CONQEST_COMPETITION_3 = 89,
    GUIDE_CONQUEST_COMPETITION = 90,
    GUIDE_PLUG_BUTTON = 91,
    GUIDE_NO_SCAN_INFO = 92,
    GUIDE_IMPOSSIBLE_SCAN = 93,
    GUIDE_JOE_TREASURE_SHIP = 94,
    GUIDE_THUMBSTONE_WORLD_NO_CLEAR = 95,
    GUIDE_THUMBSTONE_WORLD_ALL_CLEAR = 96,
    GUIDE_LEAGUE_REST_HERO = 97,
    GUIDE_APRIL_FOOL = 98,
    GUIDE_RESEARCH = 99,
  };
  // The screen behind the step; NOW doesn't change it.
  enum class BACKGROUND {
    NOW = 0,
    MAIN = 1,
    MISSION = 2,
    RELAY_STATION = 3,
    HERO = 4,
    BOOK = 5,
    BLACK = 6,
    BLACK_VR = 7,
    HERO_SELECT = 8,
    WORLD = 9,
    LEAGUE = 10,
    WAR_ISLAND = 11,
    DEFENCE_VIEW = 12,
    SUMMON_VIEW = 13,
    CLAN_GUEST_VIEW = 14,
    RESEARCH_VIEW = 15,
    ITEM = 16,
    CONQUEST = 17,
  };
  enum class ALPHA_MODE { NONE = 0, ALPHA = 1 };       // ALPHA: this speaker is dimmed, as the other one talks
  enum class POSITION { NONE = 0, STAGE_BOTTOM = 1 };  // NONE: nobody talks
  // What happens at the end of the step: mostly, a button is pressed for the player.
  enum class SELECT {
    NO_EVENT = 0,
    HERO = 1,
    BOOK = 2,
    MOD = 3,
    MISSION = 4,
    ITEM = 5,
    MESSAGE = 6,
    LEAGUE = 7,
    WORLD = 8,
    CLAN_GUEST = 9,
    WARISLAND = 10,
    RELAY_STATION = 11,
    RESEARCH = 12,
    GOALS = 13,
    SMART_GOGGLE = 14,
    SMART_GOGGLE_CLOSE = 15,
    SPLIT_COMBINE_OPEN = 16,
    SPLIT_COMBINE_CLOSE = 17,
    BACK = 99,

    VR_CLASS = 100,
    HERO_IMAGE_OPEN = 101,
    HERO_IMAGE_CLOSE = 102,
    STAMP_SUPERPASS_EFFECT = 103,
    DROP_ITEM_POPUP_CLOSE = 104,

    WORLD_MAIN_STAGE = 200,
    WORLD_NORMAL_BATTLE = 201,
    BATTLE_RESULT_MAIN = 202,
    BATTLE_RESULT_EXIT = 203,
    WORLD_MAIN_LINEUP = 204,
    WORLD_MAIN_LINEUP_FORMATION = 205,
    WORLD_MAIN_LINEUP_CHAIN_ATTACK = 206,
    WORLD_MAIN_LINEUP_WORLD_1_UPGRADE = 207,
    WORLD_MAIN_LINEUP_WORLD_1_DROP_ITEM_POPUP_OPEN = 208,
    WORLD_MAIN_LINEUP_DR_SPARK_WEEKLY_MISSION = 209,
    WORLD_MAIN_EXPLORATION_HISTORY = 210,
    WORLD_MAIN_LINEUP_WORLD_1_DOWNGRADE = 211,

    WARISLAND_DEFENCE = 230,
    WARISLAND_SUMMON = 260,
    WARISLAND_CONQUEST = 290,

    HERO_UPGRADE = 300,
    FIRST_MOD_SELECT = 301,
    HERO_ABILITY = 302,
    HERO_SKILL = 303,
    HERO_WORK = 304,
    UPGRADE_SELECT_RANK = 305,
    UPGRADE_SELECT_TECH = 306,
    UPGRADE_SELECT_UPGRADE = 307,
    HERO_CONTENTS_PANEL = 308,
    HERO_SPRAY = 309,
    HERO_SPRAY_CANCLE = 310,
    HERO_SKIN = 311,
    MOD_EQUIP = 312,  // the player does this in the highlighted area, and the step ends

    LEAGUE_BATTLE_START = 400,
    LEAGUE_BATTLE_START_GOLD_OK = 401,

    RELAY_STATION_DROP_POPUP = 500,

    RESEARCH_TAB = 600,
    RESEARCH_INFO = 601,
    RESEARCH_START = 602,
    RESEARCH_HERO = 603,
    RESEARCH_BANNER = 604,

    CLICK_SCHOOL_LEARNING = 700,
    CLICK_SCHOOL_FIRST = 701,
    CLICK_SCHOOL_START = 702,
    CLICK_SCHOOL_END = 703,

    ITEM_SPLIT_COMBINE = 800,
    ITEM_FIRST = 801,
    ITEM_ROUTE = 802,
    ITEM_HERO = 803,

    BOOK_MYTH_FIRST_HERO = 900,
    BOOK_MYTH_FIRST_HERO_COMMENT_INFO = 901,
  };
  enum class ANCHOR_X { CENTER = 0, LEFT = 1, RIGHT = 2 };
  enum class ANCHOR_Y { MIDDLE = 0, TOP = 1, BOTTOM = 2 };
  enum class ARROW { UP = 0, DOWN = 1, LEFT = 2, RIGHT = 3 };

  int tutorial_Id = 0;
  int replay_Id = 0;  // step at which the tutorial resumes if it was interrupted at this one; 0: this one
  SKIP skip = SKIP::PASS;
  SORT sort = SORT::NONE;
  BACKGROUND background_Number = BACKGROUND::NOW;
  int rank_flag = 0;  // the sync that is shown: 0: "?"; 1 and 2: its two lowest grades; 3: the player's own

  // The speakers: names of portraits; "0": nobody; "1": the player; "2": a speaker without a portrait.
  std::string character_left, character_left_name;
  ALPHA_MODE character_left_alpha = ALPHA_MODE::NONE;
  std::string character_right, character_right_name;
  ALPHA_MODE character_right_alpha = ALPHA_MODE::NONE;
  TalkFrame description_type = TalkFrame::NONE;
  POSITION position = POSITION::NONE;
  // May have placeholders in a GUIDE. "0" in the last step of the first login means that the step isn't shown.
  std::string description;

  SELECT select = SELECT::NO_EVENT;

  // Two heroes to choose from; 0 in all other steps.
  int left_hero = 0;
  std::string left_hero_desc;
  std::vector<std::string> left_hero_keyword;
  int right_hero = 0;
  std::string right_hero_desc;
  std::vector<std::string> right_hero_keyword;

  // The highlighted area, on a screen of 1280 by 720 from its upper left corner: a circle round the first point, with
  // three times light_range as its diameter, or a rectangle between both points if light_range is 0.
  ANCHOR_X anchor_x = ANCHOR_X::CENTER;  // the edge that the area keeps its distance to on wider screens
  ANCHOR_Y anchor_y = ANCHOR_Y::MIDDLE;  // not used yet
  int light_url_x = 0, light_url_y = 0;
  int light_under_url_x = 0, light_under_url_y = 0;
  int light_range = 0;
  ARROW arrow = ARROW::UP;  // not used yet

  // Seconds before the background changes, and from then on until the step is shown.
  float screen_before_time = 0, screen_after_time = 0;
  int next_Id = 0;    // 0: the tutorial ends here
  int superpass = 0;  // days of super pass for players who reach the step and never had one

  bool IsAlhaPanel() const { return light_under_url_x != 0 || light_under_url_y != 0 || light_range != 0; }
  // Whether the step has nothing to read, see or choose.
  bool isSilent() const {
    return position == POSITION::NONE && description.empty() && !IsAlhaPanel() && left_hero == 0;
  }

  // The last step of the first login's tutorial; 0 if there is none.
  static int LAST_TUTORIAL_ID();

  void read(Cells& row);
};
