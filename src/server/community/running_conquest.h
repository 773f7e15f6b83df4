// A running conquest: the party's members, their battles and the time, by the rules of rules/conquest.h. Its parts are
// the stages (ConquestMap), the damage to bosses (BossFight), the stars of each stage (StageStars) and the rivals'
// moves (ConquestRivals). They use no sockets or accounts, and the game's time only passes by advanceTime. The server
// copies this object before each change, so its parts must not point to each other.
//
// A player's share of a stage's goal, such as the damage to its boss, decides how many of its stars he gets.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "modes/war_island/conquest/conquest_game_data.h"
#include "server/community/boss_fight.h"
#include "server/community/conquest_map.h"
#include "server/community/conquest_rivals.h"
#include "server/community/stage_stars.h"
#include "server/dice.h"
#include "server/rewards.h"

struct BattleReport;
struct GameTables;

class RunningConquest {
 public:
  // What a battle has gained, with what only the server needs to know.
  struct Outcome : ConquestGameData::Gain {
    double done = 0;          // share of the stage's goal
    bool wasDecided = false;  // whether the stage or the game was decided before the battle ended
  };
  struct Member : ConquestGameData::Member {
    double points = 0;  // action points, with the growing part of the next one
    double since = 0;   // when the current battle began; this and the following times are seconds of the game
    double until = 0;   // when a rival's battle or rest ends
    double found = 0;   // share of the stage's goal that was left when the current battle began
    std::optional<double> away = {};  // when the connection was lost
    Outcome last = {};                // result of the previous battle
    double ended = 0;                 // when that battle ended
    bool hasResult = false;           // whether no battle has begun since
    std::set<int> beatenBosses = {};  // stages whose boss counts among the player's victories
    int kills = 0, deaths = 0;
    int supplies = 0;        // gold from supply boxes
    bool isMissing = false;  // whether the player was away when the game began, and hasn't come since
  };

  RunningConquest(const GameTables& tables, Dice& dice, int grade);

  void enter(const std::string& nickname, bool isRival, bool isAway = false);
  void leave(const std::string& nickname);
  void setAway(const std::string& nickname, bool isAway);
  const Member* find(const std::string& nickname) const;

  // These refuse what the rules don't allow.
  void begin(const std::string& nickname, int stage);  // begins a battle; takes back one that was never reported
  // Updates the damage that a player has dealt to the boss in the running battle. It counts when the battle ends or the
  // connection is lost.
  void setDamage(const std::string& nickname, const BossFight::HitPoints& damage);
  // Ends a battle with the client's report. `damage` is the damage to the boss, if there is one; empty: as told before.
  // `foes` is the number of enemies in the battle.
  Outcome end(const std::string& nickname, const BattleReport& report, const BossFight::HitPoints& damage = {},
              int foes = 0);
  // Ends a battle whose report won't come.
  void endUnreported(const std::string& nickname);
  // Cancels a battle. Its action point is returned, unless the player has damaged a boss in it.
  void takeBack(const std::string& nickname);
  void giveSignal(const std::string& nickname, int stage, ConquestGameData::SignalKind kind);
  int priceOfPoints(const std::string& nickname) const;
  void fillPoints(const std::string& nickname);

  void advanceTime(double seconds);
  std::function<void(const std::string& rival, const Outcome&)> onRivalsBattle;

  int changes() const { return changes_; }   // counts changes that the party has to be told
  double played() const { return played_; }  // seconds
  bool isWon() const { return map_.isWon(); }
  bool isOver() const;  // won or out of time, and no player's battle is awaited any more
  int conquered() const { return map_.conquered(); }
  const ConquestGameData::Stage& stage(int id) const { return map_.stage(id); }
  int stageOf(const std::string& nickname) const;  // where the player is fighting; refuses if he isn't
  const BossFight* bossAt(int stage) const;        // nullptr if the stage has no boss
  bool isVictory(const BattleReport& report, int stage) const;

  // Shares of the stage's goal, and the stars for them; from all battles on the stage.
  double leftOf(int stage) const;
  StageStars::Deeds deedsAt(int stage) const;  // the sum can exceed 1, because players fight at the same time
  int percentAt(int stage, const std::string& nickname) const;       // all players' shares add up to the map's progress
  ConquestGameData::Gain gainOf(const std::string& nickname) const;  // what the player's last battle has gained by now

  rewards::Conquest shareOf(const Member& member) const;
  ConquestGameData describe() const;

 private:
  Member& member(const std::string& nickname);
  const Member& inBattle(const std::string& nickname) const;  // refuses if the player isn't in a battle
  bool isRival(const std::string& nickname) const { return rivals_.contains(nickname); }
  BossFight* bossAt(int stage);
  bool isFighting(const Member& one) const;
  bool isAwaited(const Member& one) const;  // whether a player's battle can still have a result
  std::map<int, ConquestRivals::Crowd> crowds() const;
  void enrage(double percent);

  int progressBy(const BattleReport& report, int stage) const;
  int roundsHeld(const BattleReport& report) const;  // rounds held in a stronghold that still stands

  // The end of a battle has three steps: countAtBoss or countAtStage adds it to the stage, finish ends it for the
  // player, and countForPlayer adds it to the player's record.
  Outcome countAtBoss(const Member& fighter, bool isWon);
  Outcome countAtStage(const Member& fighter, bool isWon, int progress, double done);
  const Outcome& finish(Member& fighter, const Outcome& outcome);
  void leaveStage(Member& fighter);
  void countForPlayer(Member& fighter);

  bool isDecided(int stage) const { return map_.isConquered(stage) || isWon(); }
  void damageBoss(const Member& fighter, bool isVictory);
  void recordConquest(int stage);
  void countVictory(Member& one, int stage);
  void payStars();
  void payStars(int stage, StageStars& stars);

  static void returnPoint(Member& one);
  ConquestRivals rivals() const { return {map_, dice_}; }
  void makeWay(int stage);
  void lead(Member& rival);
  double helpLeft(const Member& rival) const;
  void fightFor(Member& rival);

  const GameTables& tables_;
  Dice& dice_;
  const int grade_;
  double played_ = 0, fury_;
  int changes_ = 1;
  ConquestMap map_;
  std::map<int, BossFight> bosses_;         // by stage, as are the next two
  std::map<int, StageStars::Deeds> deeds_;  // players' shares of the goal, on stages without a boss
  std::map<int, StageStars> stars_;
  std::vector<Member> members_;
  std::set<std::string> rivals_;  // all rivals, also those who have left
  double wonAt_ = 0;              // when the king fell, in seconds of the game
  std::vector<ConquestGameData::Record> records_;
};
