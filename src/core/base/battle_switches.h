// The player's options for what a battle shows and does automatically. The settings file stores the switches by their
// number, so a new one is added at the end: its enumerator, its row, and its text SETTING_<name>. The options of a
// battle then show it.
#pragma once

#include <algorithm>
#include <array>

struct BattleSwitches {
  enum SETTING_TYPE {
    BLUE_HP_GAUGE = 0,
    RED_HP_GAUGE = 1,
    BLUE_SKILL = 2,
    RED_SKILL = 3,
    ENVIROMENT_EFFECT = 4,
    SKILL_CAMERA_EFFECT = 5,
    BUFF_DEBUFF_EFFECT = 6,
    ATTACK_SKILL_EFFECT = 7,
    DEATH_EFFECT = 8,
    CHAIN_EFFECT = 9,
    CHAIN_AUTO_USE = 10,
    EFFECT_EFFECT = 11,
    DAMAGE_EFFECT = 12,
  };

  struct Row {
    SETTING_TYPE type;
    bool isOn;   // default for settings files that are older than the switch
    int weight;  // in the score that selects the graphics class; 0: the switch follows the class instead
    std::array<bool, 3> byQuality;  // low, middle, high
  };
  // clang-format off
  static constexpr Row table[] = {
      {BLUE_HP_GAUGE,       true,  1,  {true,  true,  true}},
      {RED_HP_GAUGE,        true,  1,  {true,  true,  true}},
      {BLUE_SKILL,          true,  1,  {true,  true,  true}},
      {RED_SKILL,           true,  1,  {true,  true,  true}},
      {ENVIROMENT_EFFECT,   true,  3,  {false, false, true}},
      {SKILL_CAMERA_EFFECT, true,  3,  {false, true,  true}},
      {BUFF_DEBUFF_EFFECT,  true,  15, {false, true,  true}},
      {ATTACK_SKILL_EFFECT, true,  10, {false, true,  true}},
      {DEATH_EFFECT,        true,  0,  {true,  true,  true}},
      {CHAIN_EFFECT,        true,  0,  {true,  true,  true}},
      {CHAIN_AUTO_USE,      false, 0,  {false, false, true}},
      {EFFECT_EFFECT,       true,  0,  {false, true,  true}},
      {DAMAGE_EFFECT,       true,  0,  {true,  true,  true}},
  };
  // clang-format on
  static constexpr int SETTING_COUNT = std::size(table);
};

static_assert(
    [] {
      int number = 0;
      return std::ranges::all_of(BattleSwitches::table, [&](const auto& row) { return row.type == number++; });
    }(),
    "the rows stand in the order of their numbers");
