// Text of a paid analysis of another player's heroes, with colour tags.
#pragma once

#include <string>
#include <vector>

struct HeroInfo;

// `date` is empty for a new analysis. Unknown items and mods are left out.
std::string analysisText(const std::string& nickname, const std::vector<HeroInfo>& heroes, const std::string& date);
