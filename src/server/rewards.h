// What the game pays for what. Nothing here changes an account, except for its experience.
#pragma once

#include "server/goods.h"

class Dice;
struct GameTables;
class MissionScript;
struct PlayerState;
class StageDataScript;

namespace rewards {

// What a draw needs.
struct Luck {
  const GameTables& tables;
  Dice& dice;
};

enum class Deed { World, Challenge, League, Summon, Defence, Mission };
// Each deed earns experience so many times a day.
void earnExperience(PlayerState& account, Deed deed);

// Battles hold at most one mod, one item and one spray. `challenge` is 0 for the stage itself.
Goods stageBattle(const Luck& luck, const StageDataScript& stage, int challenge, bool won,
                  bool isFirst = false);  // of that part, or of that level of challenges
int superBallsOfFirstClear(int challenge);
Goods leagueBattle(const Luck& luck, int points, bool won);
int leaguePoints(int own, int opponents, bool won);  // gained; below 0 when lost
Goods leagueWeek(int points);
Goods defenceRound(const Luck& luck, int round);
Goods summonBattle(const Luck& luck, int boss, int rank, bool won);
// What a conquest has come to. Who leaves it early has his own deeds alone.
struct Conquest {
  int grade = 0;
  int stars = 0;   // the player's own
  int stages = 0;  // that the party has conquered; 0 for who has left
  bool won = false;
  int supplies = 0;  // gold from boxes
};
Goods conquest(const Luck& luck, const Conquest& game);
int fellowshipOfConquest(const Conquest& game);
int summonLoot(int rank, int parts);    // gold, for those that hold loot
inline constexpr int mostSupplies = 5;  // boxes that a battle has
int supplies(int boxes);                // gold; a lost stage of the world pays none
int fellowshipOfDefenceRound();
int fellowshipOfSummon(int rank, bool won);

// Boxes of three cards: three kinds of goods, each once.
Goods ball(const Luck& luck);
Goods superBall(const Luck& luck, const PlayerState& account);
Goods stageBall(const Luck& luck, const PlayerState& account, int stage);
Goods leagueBox(const Luck& luck, int points);
Goods foolsBox(const Luck& luck);
Goods exploration(const Luck& luck, int hours);  // one card for a short one

Goods mission(const MissionScript& row);
Goods worldMission(const PlayerState& account);
Goods fellowshipLevel(const Luck& luck, int level);

// By mail, so currencies only.
Goods attendance(int day);
Goods wordExchange(int index);
Goods word(int index);
Goods foolsGift();
Goods review();
Goods news(int letters);

}  // namespace rewards
