// What the server knows of one player: all that a login tells, and what only later requests ask for.
#pragma once

#include <array>
#include <map>

#include "data/player/message_data.h"
#include "data/player/reward_data.h"
#include "data/tables/world_mission.h"
#include "login/player_state.h"
#include "rules/lineups.h"
#include "server/goods.h"
#include "server/running_battle.h"

struct Feats;
struct GameTables;

struct Account : PlayerState {
  struct Mission {
    int id = 0;
    bool taken = false;
    FIELDS(id, taken)
  };
  struct League {
    int points = 0;
    int tries = 0;  // today; each makes the next one dearer
    int boxes = 0;
    int week = 0;  // the last one that was begun; 0 before the first
    FIELDS(points, tries, boxes, week)
  };
  // How a hero did in a kind of battle.
  struct Tally {
    int hero = 0;
    lineup::Kind kind = lineup::WORLD;
    int plays = 0, wins = 0;
    int v1 = 0, v2 = 0;  // which battles of the kind; see countBattle
    FIELDS(hero, kind, plays, wins, v1, v2)
  };

  // The rankings of the week, or of the month. Scores go by the ranking's id.
  struct Season {
    using Scores = std::map<int, std::int64_t>;
    int number = 0;  // the last one in which the player came; 0 before the first
    Scores before;   // what the player had counted as it began
    int lastNumber = 0;
    Scores lastScores;                // of the one before that in which the player came
    std::vector<RewardData> waiting;  // places that aren't paid yet
    FIELDS(number, before, lastNumber, lastScores, waiting)
  };

  // Today's hero: the same until the day ends, whomever the player wins meanwhile.
  struct DailyOffer {
    int day = 0;
    int hero = 0;
    FIELDS(day, hero)
  };

  engine::Date lastLogin;
  std::array<engine::Date, 2> lastReviews;          // of a hero, of a line-up
  int conquestStake = 0;                            // gold that a party's room holds
  int conquestGold = 0, conquestMod = 0;            // earned by a conquest; the client hasn't heard of it yet
  int clanAttendanceWeek = 0, clanMissionWeek = 0;  // in which the player last took these rewards

  int language = 1;  // of the last login, as Lang counts them
  engine::Date created;
  engine::Date superPassEnd = engine::Date::fromUnix(0);
  std::map<int, engine::Date> banners;  // won, and when

  int day = 0;  // since 1970, in UTC: the last one on which the player came
  bool attendanceTold = false;
  std::vector<Mission> missions;  // of that day
  DailyOffer todaysHero;
  std::vector<WorldMission> worldMissions;  // of its week
  engine::Date foolsBoxOpens;
  engine::Date lastNews;  // up to when the event's letters have come

  std::vector<MessageData> mail;  // the oldest first
  std::int64_t mailsSent = 0;

  League league;
  std::optional<RunningBattle> battle;
  std::map<std::string, int> bestScores;  // by the name of the ranking
  std::map<std::string, int> summonWins;  // by boss and rank
  std::vector<Tally> tallies;
  std::int64_t roundsHeld = 0, summonDamage = 0;
  std::array<Season, 2> seasons;  // the week, the month

  FIELDS_WITH(PlayerState, lastLogin, lastReviews, conquestStake, conquestGold, conquestMod, clanAttendanceWeek,
              clanMissionWeek, language, created, superPassEnd, banners, day, attendanceTold, missions, todaysHero,
              worldMissions, foolsBoxOpens, lastNews, mail, mailsSent, league, battle, bestScores, summonWins, tallies,
              roundsHeld, summonDamage, seasons)

  void gain(const Goods& goods, const GameTables& tables);
  void pay(const Goods& price);  // refuses when something is lacking
  // Currencies wait in the mailbox.
  void send(RecordTypes::Place from, const Goods& gift, const std::string& subject = "",
            const std::string& contents = "");

  HeroInfo& hero(int id);                               // refuses when the player doesn't own it
  std::vector<HeroInfo> team(lineup::Kind kind) const;  // without the empty slots
  Ids skins(lineup::Kind kind) const;                   // slot by slot; 0 for none

  bool hasCleared(const GameTables& tables, int stage) const;

  Feats feats(const GameTables& tables) const;  // what missions, lessons and research goals ask for
};

// How every player begins.
Account newAccount(const std::string& nickname, const GameTables& tables);
