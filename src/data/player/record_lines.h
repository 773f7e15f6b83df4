// Texts about a hero's results in the battles of all players, one for each mode.
#pragma once

#include <string>
#include <vector>

struct HeroRecords;

struct RecordLine {
  std::string text;  // the mode; below it the numbers of battles and victories, and the hero's place
  float won = 0;     // share of battles won; 0 if there were too few battles
};

// The order is: world, league, defence, raid, conquest, competition.
std::vector<RecordLine> recordLines(const HeroRecords& hero);
