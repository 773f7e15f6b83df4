// All clans. From the start there are some that consist of rivals and admit every player. Clans that players have
// founded are joined by rivals without a clan, one after another. Attendance and mission restart each week.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/base/date.h"
#include "server/store.h"

class GameServer;
struct Account;

// No rival joins or applies for this time after one was turned away.
constexpr std::chrono::days restAfterTurningAway(1);

struct Clan {
  struct Member {
    std::string nickname;
    engine::Date since;
    int battlesBefore = 0;  // battles of the mission's kind that were fought before this week, or before joining
    FIELDS(nickname, since, battlesBefore)
  };
  struct Week {
    int attendances = 0;
    std::map<std::string, int> lastAttended, battlesBefore;  // by nickname, see below
    std::map<std::string, int> battles;                      // fought for the mission in that week
    FIELDS(attendances, lastAttended, battlesBefore, battles)
  };

  int seq = 0;
  std::string name, master, greeting;
  bool isOpen = false;
  std::vector<Member> members, waiting;  // in the order in which they came
  std::vector<std::string> turnedAway;   // rivals that don't come again
  engine::Date nextRival;                // no rival joins or applies before this time

  int week = 0;  // the week of the following fields, as weekOf counts
  int mission = 0;
  int attendances = 0;
  std::map<std::string, int> lastAttended;  // by nickname: the day, as dayOf counts
  engine::OrderedMap<int, Week> earlier;    // the weeks before, by their numbers, in the order in which they were left

  FIELDS(seq, name, master, greeting, isOpen, members, waiting, turnedAway, nextRival, week, mission, attendances,
         lastAttended, earlier)

  bool hasMember(const std::string& nickname) const;
  bool isAskedBy(const std::string& nickname) const;
};

// All clans, as copies: changes to a clan only count once it is saved.
class Clans {
 public:
  explicit Clans(const GameServer& game);

  std::vector<Clan> all() const;                              // the oldest first
  std::optional<Clan> of(const std::string& nickname) const;  // the clan that the player is in, or has applied to
  std::string nameOf(const std::string& nickname) const;      // empty if the player is in no clan
  // Whether a clan whose record can't be read has this name, or this player among its members and applicants.
  bool isInUnreadable(const std::string& name) const;

  Clan found(const std::string& name, const std::string& master) const;
  void admit(Clan& clan, const std::string& nickname) const;  // refuses if the clan is full
  // Admits the applicants who needn't wait any longer. Returns whether any was admitted.
  bool answerApplicants(Clan& clan) const;
  void save(const Clan& clan);
  void erase(const Clan& clan);
  // Called after a clan was erased, so that the next clan of that name doesn't inherit its chat.
  std::function<void(const Clan& clan)> whenErased;
  // Called when the clan has a new member, and when a member is no longer in it.
  std::function<void(const Clan& clan, const std::string& nickname)> whenJoined, whenLeft;

  // Called by the server's clock. Begins the week, and lets rivals join clans and answer applications.
  void advanceTime();

  int attendances(const Clan& clan) const;
  int missionProgress(const Clan& clan) const;

 private:
  void foundForRivals(const std::string& name, bool isOpen, std::span<const Account> rivals);
  bool isRival(const std::string& nickname) const;
  int rivalsIn(const Clan& clan) const;
  int rivalNights(const Clan& clan) const;
  std::vector<std::string> freeRivals() const;  // rivals who are in no clan, and have applied to none
  bool sendRivals(Clan& clan, std::vector<std::string>& free) const;
  void rememberWeek(Clan& clan) const;
  void beginWeek(Clan& clan) const;
  int battlesOf(const std::string& nickname, const Clan& clan) const;

  const GameServer& game_;
  Store<Clan> store_;
  std::int64_t lastSecond_ = 0;  // Unix time at which advanceTime last ran
};
