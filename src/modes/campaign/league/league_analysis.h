// What a paid look at another player's heroes tells, as one marked text.
#pragma once

#include <string>
#include <vector>

struct HeroInfo;

// `date` is empty for one that has just come. What this version doesn't know is left out.
std::string analysisText(const std::string& nickname, const std::vector<HeroInfo>& heroes, const std::string& date);
