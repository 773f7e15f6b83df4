// A conquest under way: what the party's battles do to its stages, by the rules of rules/conquest.h. It knows neither
// sockets nor accounts, and its time is what passTime brings. Rivals fight along: those whom a signal calls go there,
// and all make way for players.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <vector>

#include "net/requests/conquest_game_data.h"
#include "server/dice.h"
#include "server/rewards.h"

class ConquestScript;
struct BattleReport;
struct GameTables;

class RunningConquest {
 public:
  // What a battle has brought.
  struct Outcome {
    int stage = 0;
    bool won = false;
    int progress = 0;    // of the stage's goal
    int contribute = 0;  // to the fighter's sum; it can grow as long as others fight on for the same stage
    double done = 0;     // of the stage's goal
    bool hasDoneMission = false, hasConquered = false;
    bool isVoid = false;  // others were quicker, and there was nothing to add: that is no defeat, and costs nothing
  };
  // What a battle has done to a boss. The whole boss loses by the fall of a part as much as the part is worth.
  struct Blows {
    std::int64_t whole = 0;
    std::map<int, int> worn = {};  // hit points of its parts, by their places in named_hp
    std::set<int> torn = {};       // those parts that have fallen to the fighter
  };
  struct Member : ConquestGameData::Member {
    bool isRival = false;
    double points = 0;                // to act, with what has grown of the next one
    double since = 0;                 // the second in which the present battle began, or a rival's rest
    double until = 0;                 // a rival's battle or rest ends
    std::vector<int> bossThen = {};   // the hit points of its boss and the parts as the present battle began
    double leftThen = 0;              // of the stage's goal, likewise
    Blows blows = {};                 // what the boss has lost to him in it
    bool hasFelled = false;           // that boss, together with others
    std::optional<double> away = {};  // since when the connection is lost
    Outcome last = {};                // of the battle before
    double ended = 0;                 // the second in which that was
    int missions = 0, hiddenPlaces = 0, kills = 0, deaths = 0;
    int supplies = 0;  // gold from boxes
  };

  RunningConquest(const GameTables& tables, Dice& dice, int grade);

  void enter(const std::string& nickname, bool isRival);
  void leave(const std::string& nickname);
  void setAway(const std::string& nickname, bool isAway);
  const Member* find(const std::string& nickname) const;
  const ConquestGameData::Stage& stage(int id) const;
  ConquestGameData::Stage stageFor(const std::string& nickname) const;  // his, as the others leave it to him
  bool isVictory(const BattleReport& report, int stage) const;
  Blows blowsBy(const std::string& nickname, const ConquestGameData::Blows& told) const;  // as far as they can be
  std::int64_t struckWith(const Blows& blows, int stage) const;  // hit points, of the whole boss and of its parts

  // Each refuses what the rules don't allow.
  void begin(const std::string& nickname, int stage);     // a battle; one that was left unreported is forgotten
  void strike(const std::string& nickname, Blows blows);  // until now
  Outcome end(const std::string& nickname, BattleReport report, int foes = 0);  // of whom there were so many
  void forgetBattle(const std::string& nickname);                               // its report will never come
  void undoBattle(const std::string& nickname);                                 // it has never begun for the player
  void giveSignal(const std::string& nickname, int stage, ConquestGameData::SignalKind kind);
  int priceOfPoints(const std::string& nickname) const;
  void fillPoints(const std::string& nickname);

  void passTime(double seconds);
  std::function<void(const std::string& rival, const Outcome&)> onRivalsBattle;

  int changes() const { return changes_; }  // so many times the party has had something new to hear
  bool isWon() const;                       // the king has fallen
  bool isOver() const;                      // that, or the time is up, and no player's battle is awaited any more
  int conquered() const;
  double partFor(int stage, const std::string& nickname) const;  // of what has been done there, in all his battles
  int starsFor(int stage, const std::string& nickname) const;    // likewise, extra tasks left out
  double doneFor(int stage) const;  // by all together, of its goal; side by side it can be more than there was to do
  double leftOf(const ConquestGameData::Stage& stage) const;  // of its goal
  double played() const { return played_; }                   // seconds
  rewards::Conquest shareOf(const Member& member) const;
  ConquestGameData describe() const;

 private:
  using Stage = ConquestGameData::Stage;
  // What a member has done for a stage, as a part of its goal, and what that has been paid with.
  struct Deed {
    double done = 0;
    int paid = 0;
    // Of a boss's parts. Those who have struck one share its fall, which isn't in what they have done.
    std::map<int, std::int64_t> worn = {};
    std::set<int> torn = {};
  };
  using Deeds = std::map<std::string, Deed>;  // by member

  const ConquestScript& rowOf(const Stage& stage) const;
  Stage untouched(const ConquestScript& row) const;
  Stage& named(int id);
  Member& member(const std::string& nickname);
  bool isConquered(const Stage& stage) const;
  bool isFighting(const Member& one) const;
  bool isAwaited(const Member& one) const;  // a player, of whose battle something may come yet
  int fightersOn(const Stage& stage) const;
  bool hasPlayer(const Stage& stage) const;
  bool isOpen(const Stage& stage) const;
  void unlock();
  void enrage(double percent);

  void conquer(Stage& stage);
  void shareVictory(const Stage& stage);
  void setWounds(Member& fighter, Stage& stage, int wounds, int doubled);
  bool wearParts(const Member& fighter, Stage& stage, const Blows& blows);
  int tearOff(const Member& fighter, Stage& stage, const std::set<int>& torn) const;
  static void forgetBlows(Member& fighter);
  void book(Member& fighter, const Stage& stage, const Blows& blows);
  std::int64_t directly(const Blows& blows, const Stage& stage) const;
  void setBoss(Stage& stage, const std::vector<int>& hitPoints) const;
  int wholeOf(const Stage& stage) const;  // hit points of its boss
  int leftTo(const Member& fighter, const Stage& stage) const;
  double partOf(const Stage& stage, std::int64_t wounds) const;  // of its boss
  const Deeds& deedsAt(const Stage& stage) const;
  Deed deedBy(const std::string& nickname, const Stage& stage) const;  // an empty one, as long as there is none
  Deed& deedOf(const Member& one, const Stage& stage);
  bool fellTogether(const Member& fighter, const Stage& stage, std::int64_t wounds) const;
  int progressBy(const BattleReport& report, Stage& stage, bool won);
  int roundsHeld(const BattleReport& report) const;  // of a stronghold that still stands
  int wound(const BattleReport& report, Stage& stage, bool won);
  double partDone(const BattleReport& report, const Stage& stage, int progress, int foes) const;
  double ofFallenParts(const Stage& stage, const std::map<int, std::int64_t>& worn) const;
  double doneBy(const Stage& stage, const Deed& deed) const;
  int worthOfPart(const Stage& stage, int part) const;         // hit points of the whole boss
  static bool strikes(const Member& one, const Stage& stage);  // its boss, or a part of it
  static int struckBy(const Member& one) { return one.wounds - one.doubled; }
  Blows blowsIn(const BattleReport& report, const Member& fighter, const Stage& stage) const;
  Outcome settle(Member& fighter, Stage& stage, bool won, int progress, double done, bool hasDoneMission);
  int worthOf(const Stage& stage) const;
  bool isRival(const std::string& nickname) const;
  void payDeeds();
  void payDeeds(const Stage& stage);

  static void returnPoint(Member& one);
  void makeWay(const Stage& stage);
  void lead(Member& rival);
  Stage* choice(const Member& rival);
  double helpLeft(const Member& rival) const;  // against the king, as a part of him
  void fightFor(Member& rival);

  const GameTables& tables_;
  Dice& dice_;
  const int grade_;
  double played_ = 0, fury_;
  int changes_ = 1;
  bool hasNewWounds_ = false;  // of which the party hears once a second
  std::vector<Stage> stages_;
  std::map<int, std::vector<int>> unhurt_;  // the hit points of each stage's boss and its parts, when it is whole
  std::vector<Member> members_;
  std::vector<std::string> signalGivers_;  // by stage
  std::vector<Deeds> deeds_;               // by stage
  double wonAt_ = 0;                       // the second in which the king fell
  std::vector<ConquestGameData::Record> records_;
};
