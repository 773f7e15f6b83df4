// The rewards of research goals. Goals for mods and items can be repeated; all others are completed once.
#pragma once

// A base class of ResearchScript, so that the kinds can be used as ResearchScript::MOD.
struct ResearchKinds {
  enum KIND : int { MOD = 0, ITEM = 1, HERO = 2, SKIN = 3, BANNER = 4, ETC = 5 };
};
