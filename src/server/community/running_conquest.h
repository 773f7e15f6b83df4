// A conquest under way: the party's members, their battles and its time, by the rules of rules/conquest.h. The stages
// stand in ConquestMap, what friends strike from a boss in BossFight, what a stage pays in StageStars, and where rivals
// go in ConquestRivals. None of them knows sockets or accounts, and their time is what passTime brings. The server
// copies all of it before each change, so nothing in here points to anything else in here.
//
// Who fights has struck hit points from a boss; so he has done a part of the stage's goal, and gets stars for it.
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
  // What a battle has brought.
  struct Outcome {
    int stage = 0;
    bool won = false;
    int progress = 0;  // of the stage's goal
    int stars = 0;     // they can grow as long as others fight on for the same stage
    double done = 0;   // of the stage's goal
    bool hasDoneMission = false, hasConquered = false;
    bool wasDecided = false;  // before it ended

    // Others were quicker, and there was nothing to add: that is no defeat, and costs nothing.
    bool isVoid() const { return wasDecided && !won; }
  };
  struct Member : ConquestGameData::Member {
    double points = 0;                // to act, with what has grown of the next one
    double since = 0;                 // the second in which the present battle began
    double until = 0;                 // a rival's battle or rest ends
    double found = 0;                 // what was left of the stage's goal as the present battle began
    std::optional<double> away = {};  // since when the connection is lost
    Outcome last = {};                // of the battle before
    double ended = 0;                 // the second in which that was
    std::set<int> felled = {};        // stages whose boss is among his victories
    int missions = 0, hiddenPlaces = 0, kills = 0, deaths = 0;
    int supplies = 0;  // gold from boxes
  };

  RunningConquest(const GameTables& tables, Dice& dice, int grade);

  // The party.
  void enter(const std::string& nickname, bool isRival);
  void leave(const std::string& nickname);
  void setAway(const std::string& nickname, bool isAway);
  const Member* find(const std::string& nickname) const;

  // Each refuses what the rules don't allow.
  void begin(const std::string& nickname, int stage);  // a battle; one that was left unreported ends
  BossFight::Blows blowsBy(const std::string& nickname, const ConquestGameData::Blows& told) const;
  void strike(const std::string& nickname, const BossFight::Blows& blows);             // until now
  Outcome end(const std::string& nickname, const BattleReport& report, int foes = 0);  // of whom there were so many
  bool endUnreported(const std::string& nickname);  // a report will never come; returns whether it is won all the same
  void takeBack(const std::string& nickname);       // the battle has never begun for the player
  void giveSignal(const std::string& nickname, int stage, ConquestGameData::SignalKind kind);
  int priceOfPoints(const std::string& nickname) const;
  void fillPoints(const std::string& nickname);

  void passTime(double seconds);
  std::function<void(const std::string& rival, const Outcome&)> onRivalsBattle;

  int changes() const { return changes_; }   // so many times the party has had something new to hear
  double played() const { return played_; }  // seconds
  bool isWon() const { return map_.isWon(); }
  bool isOver() const;  // that, or the time is up, and no player's battle is awaited any more
  int conquered() const { return map_.conquered(); }
  const ConquestGameData::Stage& stage(int id) const { return map_.stage(id); }
  ConquestGameData::Stage stageFor(const std::string& nickname) const;  // his, as the others leave it to him
  const BossFight* bossAt(int stage) const;                             // none where there is none
  bool isVictory(const BattleReport& report, int stage) const;

  // Of a stage's goal, in all battles there.
  double leftOf(int stage) const;
  StageStars::Deeds deedsAt(int stage) const;                   // side by side all can do more than there was to do
  int percentAt(int stage, const std::string& nickname) const;  // those of all add up to what the map shows
  int starsFor(int stage, const std::string& nickname) const;   // extra tasks left out

  rewards::Conquest shareOf(const Member& member) const;
  ConquestGameData describe() const;

 private:
  Member& member(const std::string& nickname);
  const Member& inBattle(const std::string& nickname) const;  // refuses who isn't in a battle
  bool isRival(const std::string& nickname) const { return rivals_.contains(nickname); }
  BossFight* bossAt(int stage);
  bool isFighting(const Member& one) const;
  bool isAwaited(const Member& one) const;  // a player, of whose battle something may come yet
  std::map<int, ConquestRivals::Crowd> crowds() const;
  void enrage(double percent);

  int progressBy(const BattleReport& report, int stage) const;
  int roundsHeld(const BattleReport& report) const;  // of a stronghold that still stands

  // What a battle has done counts at its stage first. Then it is over for him, and what it was goes into the books.
  Outcome countAtBoss(const Member& fighter, const BossFight::Blows& blows, bool isWon);
  Outcome countAtStage(const Member& fighter, bool isWon, int progress, double done);
  const Outcome& finish(Member& fighter, const Outcome& outcome);
  void leaveStage(Member& fighter);
  void book(Member& fighter);

  bool isDecided(int stage) const { return map_.isConquered(stage) || isWon(); }
  void strikeBoss(const Member& fighter, const BossFight::Blows& blows, bool isVictory);
  void celebrate(int stage);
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
  bool hasNewBlows_ = false;  // of which the party hears once a second
  ConquestMap map_;
  std::map<int, BossFight> bosses_;         // by stage, as are the next two
  std::map<int, StageStars::Deeds> deeds_;  // where there is no boss
  std::map<int, StageStars> stars_;
  std::vector<Member> members_;
  std::set<std::string> rivals_;  // also those who have been sent away
  double wonAt_ = 0;              // the second in which the king fell
  std::vector<ConquestGameData::Record> records_;
};
