// Properties of the current battle's mode. Only what friends do can change them during the battle. Each mode sets its
// own beside its loader (BattleLoader::Entry), and GameMaster applies them as soon as the last battle is gone.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct BattleMode {
  bool isDuel = false;        // against a player's five heroes
  bool comesInWaves = false;  // otherwise the party walks from section to section

  // The rules of the war island's arenas, which conquests use, too.
  bool isRaid = false;     // against one boss with its parts
  bool isDefence = false;  // defence of a place, round by round
  std::string bossHP{};    // hit points that earlier battles have left to the raid's boss and its parts: "1500,300,300"

  // Passive buffs of all units of the player's side: ids in the table "buff". An id may be listed several times, and
  // then counts as often.
  std::vector<int> partyBuffs{};
  float enemyDamageFactor = 1;     // factor on the damage of every enemy hit
  int bossExtraDamagePercent = 0;  // additional percent on the damage of the raid's boss
  int bossShare = 100;             // percent of its hit points that earlier battles have left to a stage's boss

  // The number of rounds after which a place is held for good. Friends can change it during the battle.
  std::function<int()> roundsLeft{};

  // What holds for one mode only.
  bool isWorldStage = false;  // has a title card, stories, and scenery by section
  bool isLeague = false;      // heroes that should rest have half their hit points
  bool isDefenceRun = false;  // the war island's own defence: a time limit for each round, and weaker monsters
  int raidedBoss = 0;         // id of the boss in the war island's own raid, where some heroes can use its weakness
  int raidRank = 0;           // rank of that raid; the boss grows with it

  // The battle that was last played on the world map. Other modes leave these values as they are.
  int stage = 0;
  int stagePart = 0;  // or the level of a challenge
  bool isChallenge = false;
};

const BattleMode& battleMode();  // in the lobby all but the last group have their defaults
void setBattleMode(BattleMode mode);
