// What a research goal asks for, written out with how far the player has come.
#pragma once

#include <string>

class ResearchScript;

struct ResearchConditions {
  std::string text;
  std::string firstUnmet;  // its key: "MOD2", "LEAGUE", "GOLD"; empty when all are met
  int count = 0, met = 0;
};

ResearchConditions conditionsOf(const ResearchScript& goal);

// Where what is lacking can be had.
struct ResearchTrace {
  std::string title, text;
};
ResearchTrace traceOf(const ResearchScript& goal, const std::string& key);
