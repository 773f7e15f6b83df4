// Functions for items, mods, skins and sprays, which all have a rank: texts in the rank's colour, and the order in the
// inventory.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/collate.h"

// Returns "<color='#9FD65CFF'>Gold Nib</color>".
std::string inRankColor(int rank, const std::string& text);

// Returns a thing's description in quotes. If it has none, returns one of three common texts: "ITEM_DESC_" means
// ITEM_DESC_0 to ITEM_DESC_2.
std::string quotedDescription(int rank, const std::string& text, const std::string& commonTexts);

// Sorts by rank, highest first, then by name.
template <class Script>
void sortByRank(std::vector<int>& ids) {
  std::ranges::stable_sort(ids, [](int a, int b) {
    const auto first = Script::GET(a), second = Script::GET(b);
    if (first->Rank != second->Rank) return first->Rank > second->Rank;
    return engine::sortsBefore(first->GetName(), second->GetName());
  });
}
