// What a research goal rewards. Mods and items can be made again and again, everything else is reached once.
#pragma once

// The base of ResearchScript, so that the kinds keep its name.
struct ResearchKinds {
  enum KIND : int { MOD = 0, ITEM = 1, HERO = 2, SKIN = 3, BANNER = 4, ETC = 5 };
};
