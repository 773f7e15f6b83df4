// What is told of a hero in the hands of all players, a line for each kind of battle.
#pragma once

#include <string>
#include <vector>

struct HeroRecords;

struct RecordLine {
  std::string text;  // the kind of battle, and below it how many there were, how many were won, and the hero's place
  float won = 0;     // a share of them; 0 while there are too few to tell
};

// World, league, defence, summoning, conquest, competition.
std::vector<RecordLine> recordLines(const HeroRecords& hero);
