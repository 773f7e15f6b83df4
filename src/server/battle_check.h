// Whether a battle can have gone as its report says. The battle log stays the client's word; but the server knows whom
// the player had to beat, with which heroes, and how much time has passed.
//
//   startBattle(call, {.kind = lineup::WORLD, .stage = 3, .foes = foesOn(call.game, "3-2", rank)});
//   const EndedBattle battle = endBattle(call, lineup::WORLD);  // refuses what can't have been
//   if (battle.isWon) ...
#pragma once

#include <optional>
#include <string>

#include "modes/war_island/conquest/conquest_game_data.h"

struct BattleReport;
struct Foes;
class GameServer;
struct GameTables;
struct HeroInfo;
struct RunningBattle;

// Who has to fall on a map of the content: "3-2", "3-challenge_1". All are of that rank; without one, each is of its
// row's.
Foes foesOn(const GameServer& game, const std::string& map, std::optional<int> rank = {});
Foes foesInRound(const GameTables& tables, int round);        // of the defence
Foes foesOfStronghold(const GameTables& tables, int rounds);  // of the conquest: in its first rounds
Foes foesIn(const GameTables& tables, const std::vector<HeroInfo>& team);
Foes foesInRaid(const GameTables& tables, int boss, int rank, int hitPoints);  // that earlier battles have left it

// On a stage of a conquest as it is now. What a party has taken from a boss needn't be struck again.
RunningBattle conquestBattle(const GameServer& game, const ConquestGameData::Stage& stage, int grade);

// The seconds are those since the battle was started; the team is the line-up for it.
bool isPossible(const BattleReport& report, const RunningBattle& battle, bool isWon, double seconds,
                const std::vector<HeroInfo>& team, const GameTables& tables);
// Likewise, of what a conquest's boss is said to have lost while the battle goes on.
bool canBeStruck(std::int64_t wounds, int stage, double seconds, const std::vector<HeroInfo>& team,
                 const GameTables& tables);
