// What can be split or combined, and what that is worth. The popup's preview and the server go by the same rules.
#pragma once

#include <array>

#include "core/ui/ui_define.h"
#include "data/records/record_types.h"

inline constexpr int piecesToCombine = 4;
inline constexpr int combinationGold = 100'000;

// The mods and items of this rank and above are combined, and no spray is; what is below it is split.
constexpr UIDefine::RANK firstUnsplitRank(RecordTypes::Kind kind) {
  return kind == RecordTypes::Kind::Mod ? UIDefine::SUPER : UIDefine::LEGENDARY;
}

// For one piece; 0 for what isn't split.
constexpr int chipsFor(RecordTypes::Kind kind, UIDefine::RANK rank) {
  if (rank >= firstUnsplitRank(kind)) return 0;
  constexpr std::array sprays{10, 50}, items{1, 8};
  constexpr std::array mods{1, 4, 20};
  if (kind == RecordTypes::Kind::Mod) return mods.at(rank);
  return (kind == RecordTypes::Kind::Spray ? sprays : items).at(rank);
}
