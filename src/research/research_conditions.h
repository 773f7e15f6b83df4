// The conditions of a research goal as text, with the player's progress.
#pragma once

#include <string>

class ResearchScript;

struct ResearchConditions {
  std::string text;
  std::string firstUnmet;  // key of the first unmet condition: "MOD2", "LEAGUE", "GOLD"; empty if all are met
  int count = 0, met = 0;
};

ResearchConditions conditionsOf(const ResearchScript& goal);

// A message that says where a missing thing can be obtained.
struct ResearchTrace {
  std::string title, text;
};
ResearchTrace whereToGet(const ResearchScript& goal, const std::string& key);
