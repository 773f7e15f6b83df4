// What a battle knows of its own mode. Nothing here changes while it is fought, but for what friends do. Each mode
// states its part beside its loader (BattleLoader::Entry), and the scene master hands the whole over as soon as the
// last battle has gone.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct BattleMode {
  bool isDuel = false;        // against a player's five heroes
  bool comesInWaves = false;  // else the party walks from section to section

  // The rules of the war island's arenas, which conquests borrow.
  bool isRaid = false;     // all is about one boss with its parts
  bool isDefence = false;  // of a place, round by round
  std::string bossHP{};    // what earlier battles have left of the raid's boss and its parts: "1500,300,300"

  // What the heroes carry all through the battle, even without their passive skills: rows of "buff". One may be there
  // several times, and counts as often.
  std::vector<int> partyBuffs{};
  float foesBlows = 1;  // a factor on every blow of an enemy
  int bossFury = 0;     // percent by which those of the raid's boss are stronger still
  int bossShare = 100;  // percent that earlier battles have left of a stage's boss

  // What friends change while it is fought.
  std::function<bool()> isRace{};     // they fight for the same: no cut-scene may hold the player up
  std::function<int()> roundsLeft{};  // that a place must be defended until it is held for good

  // What is so in one mode alone.
  bool isWorldStage = false;  // it has a title card, stories and a scenery by section
  bool isLeague = false;      // heroes who ought to rest have half their hit points
  bool isDefenceRun = false;  // the war island's own defence: a clock for each round, and weaker hordes
  int raidedBoss = 0;         // of the war island's own raid, where some heroes know its weakness
  int raidRank = 0;           // of that one: the boss grows with it

  // What was played last on the world map. The other modes leave it as it is.
  int stage = 0;
  int stagePart = 0;  // or the level of a challenge
  bool isChallenge = false;
};

const BattleMode& battleMode();  // in the lobby that of no battle
void setBattleMode(BattleMode mode);
