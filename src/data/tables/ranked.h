// What items, mods, skins and sprays share, since each has a rank: the texts in its colour, and the order of the
// inventory.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/collate.h"

// "<color='#9FD65CFF'>Gold Nib</color>"
std::string inRankColor(int rank, const std::string& text);

// What is written on it, in quotes. Things without a text of their own say one of the three under that key:
// "ITEM_DESC_" stands for ITEM_DESC_0 to ITEM_DESC_2.
std::string inscription(int rank, const std::string& text, const std::string& commonTexts);

// By rank, the highest first, then by name.
template <class Script>
void sortByRank(std::vector<int>& ids) {
  std::ranges::stable_sort(ids, [](int a, int b) {
    const auto first = Script::GET(a), second = Script::GET(b);
    if (first->Rank != second->Rank) return first->Rank > second->Rank;
    return engine::sortsBefore(first->GetName(), second->GetName());
  });
}
