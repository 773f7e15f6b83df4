// Named colours for texts, as numbers and as colour tags. Some are also in the theme.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/base/math.h"

class ZQColor {
 public:
  enum Color {
    NORMAL = 0,
    NORMAL_DARK = 1,
    YELLOW = 2,
    RED = 3,
    BLUE = 4,
    GREEN = 5,
    CHAIN_BUFF_ENEMY = 6,
    CHAIN_BUFF_NOENEMY = 7,
    ORANGE = 8,
  };

  static constexpr std::uint32_t NORMAL_HEX = 0xEEEEEEFF;
  static constexpr std::uint32_t NORMAL_DARK_HEX = 0x717171FF;
  static constexpr std::uint32_t YELLOW_HEX = 0xE29D3BFF;
  static constexpr std::uint32_t RED_HEX = 0xCA1818FF;
  static constexpr std::uint32_t BLUE_HEX = 0x3E8FFFFF;
  static constexpr std::uint32_t GREEN_HEX = 0x7BBD2FFF;
  static constexpr std::uint32_t CHAIN_BUFF_ENEMY_HEX = 0xB02A29FF;
  static constexpr std::uint32_t CHAIN_BUFF_NOENEMY_HEX = 0x7DC325FF;
  static constexpr std::uint32_t ORANGE_HEX = 0xFF8000FF;
  // The values of the enumeration `Color`, in its order.
  static constexpr std::array List{NORMAL_HEX, NORMAL_DARK_HEX, YELLOW_HEX,           RED_HEX,
                                   BLUE_HEX,   GREEN_HEX,       CHAIN_BUFF_ENEMY_HEX, CHAIN_BUFF_NOENEMY_HEX,
                                   ORANGE_HEX};

  // Colours of the hero races.
  static constexpr const char* RACE_HTML_HISTORY = "#FF0000FF";
  static constexpr const char* RACE_HTML_MYTHOLOGY = "#00ABFFFF";
  static constexpr const char* RACE_HTML_LITERATURE = "#48FF00FF";

  static std::uint32_t GetColorUInt(Color c);
  static std::string GetColorHex(Color c);  // "#E29D3BFF"
  static std::string SetColorHtml(Color c, const std::string& content);
  static engine::Color GetColor(Color c, float alpha = 1);
};
