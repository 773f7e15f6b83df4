// The clans that the server keeps. From the first day on there are some of the rivals of the house, whose masters take
// everybody in; and rivals without a clan come to each that a player founds, one after another. Attendance and mission
// restart each week.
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

constexpr std::chrono::days restAfterTurningAway(1);  // of the rivals who might come

struct Clan {
  struct Member {
    std::string nickname;
    engine::Date since;
    int battlesBefore = 0;  // of the mission's kind: they were fought before this week, or before joining
    FIELDS(nickname, since, battlesBefore)
  };

  int seq = 0;
  std::string name, master, greeting;
  bool isOpen = false;
  std::vector<Member> members, waiting;  // who came first stands first
  std::vector<std::string> turnedAway;   // rivals
  engine::Date nextRival;                // none comes before

  int week = 0;  // to which the following belong
  int mission = 0;
  int attendances = 0;
  std::map<std::string, int> lastAttended;  // the day

  FIELDS(seq, name, master, greeting, isOpen, members, waiting, turnedAway, nextRival, week, mission, attendances,
         lastAttended)

  bool hasMember(const std::string& nickname) const;
  bool isAskedBy(const std::string& nickname) const;
};

// What it hands out are copies: a change counts once it is saved.
class Clans {
 public:
  explicit Clans(const GameServer& game);

  std::vector<Clan> all() const;                              // the oldest first
  std::optional<Clan> of(const std::string& nickname) const;  // which the player is in, or waits for
  std::string nameOf(const std::string& nickname) const;      // empty for who is no member

  Clan found(const std::string& name, const std::string& master) const;
  void admit(Clan& clan, const std::string& nickname) const;  // refuses when it is full
  bool answerApplicants(Clan& clan) const;                    // lets in those who may come now; whether there were any
  void save(const Clan& clan);
  void erase(const Clan& clan);
  std::function<void(const Clan& clan)> whenErased;  // so that the next one of its name inherits nothing
  std::function<void(const Clan& clan)> whenJoined;  // it has more members, other applicants or another master
  std::function<void(const Clan& clan, const std::string& nickname)>
      whenLeft;  // the clan is without the member by then

  // For the clock: begins the week, and lets rivals come and answer applications.
  void passTime();

  int attendances(const Clan& clan) const;
  int missionProgress(const Clan& clan) const;

 private:
  void foundForRivals(const std::string& name, bool isOpen, std::span<const Account> rivals);
  bool isRival(const std::string& nickname) const;
  int rivalsIn(const Clan& clan) const;
  int rivalNights(const Clan& clan) const;
  std::vector<std::string> freeRivals() const;  // who are in no clan, and ask for none
  bool sendRivals(Clan& clan, std::vector<std::string>& free) const;
  void beginWeek(Clan& clan) const;
  int battlesOf(const std::string& nickname, const Clan& clan) const;

  const GameServer& game_;
  Store<Clan> store_;
  std::int64_t lastSecond_ = 0;  // in which passTime ran
};
