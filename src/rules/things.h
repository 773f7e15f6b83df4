// What a player can own, and how rare it is.
#pragma once

namespace thing {

enum class Kind {
  // Amounts
  Gold = 0,
  Chip = 1,
  Ball = 2,
  BallSuper = 3,
  // Things with an id
  Mod = 4,
  Item = 5,
  Skin = 6,
  Hero = 7,
  Spray = 8,
  Banner = 9,
};

enum Rank : int { NONE = 0, RARE = 1, LEGENDARY = 2, SUPER = 3, MAX = 4 };

inline constexpr int mostCopies = 99;  // of a mod, an item or a spray; what comes on top is lost
// Prices in super balls: of the hero of the day or one of the hero's skins, and of a legendary skin.
inline constexpr int todaysPrice = 9, todaysPriceOfALegend = 29;
inline constexpr int firstBanner = 999;  // every player has it

}  // namespace thing
