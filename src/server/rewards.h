// Draws the rewards of battles, boxes, missions and events. Only earnExperience changes an account.
#pragma once

#include "server/goods.h"

class Dice;
struct GameTables;
class MissionScript;
struct PlayerState;
class StageDataScript;

namespace rewards {

// The tables and the random numbers that a draw needs.
struct Luck {
  const GameTables& tables;
  Dice& dice;
};

enum class Deed { World, Challenge, League, Summon, Defence, Mission };
// Adds the experience for a deed, unless the account has earned it as often as a day allows.
void earnExperience(PlayerState& account, Deed deed);

// The rewards of battles have at most one mod, one item and one spray. `challenge` is 0 for the stage itself, `isFirst`
// is true for the first victory in this part of it, or at this challenge. `dropsMod` rules out items and sprays.
Goods stageBattle(const Luck& luck, const StageDataScript& stage, int challenge, bool won, bool isFirst = false,
                  bool dropsMod = false);
int superBallsOfFirstClear(int challenge);
Goods leagueBattle(const Luck& luck, int points, bool won);
int leaguePoints(int own, int opponents, bool won);  // points won; 0 or less for a defeat
Goods leagueWeek(int points);
Goods defenceRound(const Luck& luck, int round);
Goods summonBattle(const Luck& luck, int boss, int rank, bool won);
// A player's result in a conquest. A player who leaves early is only paid for his own stars and supplies.
struct Conquest {
  int grade = 0;
  int stars = 0;   // the player's own
  int stages = 0;  // conquered by the party; 0 if the player left early or hasn't fought
  bool won = false;
  int supplies = 0;                                       // gold from boxes
  int battles = 0, victories = 0, kills = 0, deaths = 0;  // for the player's record
  FIELDS(grade, stars, stages, won, supplies, battles, victories, kills, deaths)
  bool operator==(const Conquest&) const = default;
};
Goods conquest(const Luck& luck, const Conquest& game);
int fellowshipOfConquest(const Conquest& game);
int summonLoot(int rank, int parts);    // gold for the fallen parts that hold loot
inline constexpr int mostSupplies = 5;  // supply boxes of a battle that pay
int supplies(int boxes);                // gold; a lost stage of the world pays none
int fellowshipOfDefenceRound();
int fellowshipOfSummon(int rank, bool won);

// Loot boxes. Each has three cards with different kinds of goods.
Goods ball(const Luck& luck);
Goods superBall(const Luck& luck, const PlayerState& account);
Goods stageBall(const Luck& luck, const PlayerState& account, int stage);
Goods leagueBox(const Luck& luck, int points);
Goods foolsBox(const Luck& luck);
Goods exploration(const Luck& luck, int hours);  // one card for a short exploration, three for a long one

Goods mission(const MissionScript& row);
Goods worldMission(const PlayerState& account);
Goods fellowshipLevel(const Luck& luck, int level);

// Gifts for Account::send, which mails only currencies.
Goods attendance(int day);
Goods wordExchange(int index);
Goods word(int index);
Goods foolsGift();
Goods review();
Goods news(int letters);

}  // namespace rewards
