// A player's account: what a login sends to the client, and data that only other requests need.
#pragma once

#include <array>
#include <map>

#include "data/player/message_data.h"
#include "data/player/reward_data.h"
#include "data/tables/world_mission.h"
#include "login/player_state.h"
#include "rules/lineups.h"
#include "server/rewards.h"
#include "server/running_battle.h"

struct Feats;
struct GameTables;

struct Account : PlayerState {
  struct Mission {
    int id = 0;
    bool taken = false;
    FIELDS(id, taken)
  };
  // A day on which the player has got the gifts. See keepUp.
  struct EarlierDay {
    int day = 0;
    std::vector<Mission> missions;
    std::vector<WorldMission> worldMissions;
    std::vector<int> counts;  // see countsOfDay
    FIELDS(day, missions, worldMissions, counts)
  };
  struct League {
    struct Week {
      int number = 0, points = 0;  // points at the week's end, before some of them fade
      FIELDS(number, points)
    };
    int points = 0;
    int tries = 0;  // battles today; each one makes the next one dearer
    int boxes = 0;
    int week = 0;               // in which the points were last settled, see weekOf; 0: never
    std::vector<Week> earlier;  // the last weeks in which the player was online, without `week`
    FIELDS(points, tries, boxes, week, earlier)
  };
  // How many battles of a kind a hero has fought and won.
  struct Tally {
    int hero = 0;
    lineup::Kind kind = lineup::WORLD;
    int plays = 0, wins = 0;
    int v1 = 0, v2 = 0;  // which battles of that kind; see countForHeroes
    FIELDS(hero, kind, plays, wins, v1, v2)
  };

  // What the weekly or the monthly rankings need. Scores are by the ranking's id.
  struct Season {
    using Scores = std::map<int, std::int64_t>;
    int number = 0;  // the last season in which the player was online; 0: none
    Scores before;   // the player's counters when that season began
    int lastNumber = 0;
    Scores lastScores;                        // in `lastNumber`, the season in which the player was online before
    engine::OrderedMap<int, Scores> earlier;  // in other seasons, by their numbers, in the order of visits
    std::vector<RewardData> waiting;          // rewards that the player hasn't taken yet
    FIELDS(number, before, lastNumber, lastScores, earlier, waiting)
  };

  // The hero that the shop sells today. It stays the same until the day ends, even if the player wins heroes meanwhile.
  struct DailyOffer {
    int day = 0;
    int hero = 0;
    FIELDS(day, hero)
  };

  engine::Date lastLogin;
  std::array<engine::Date, 2> lastReviews;          // when the player last reviewed a hero, and a line-up
  int conquestStake = 0;                            // gold that the player has paid for the current conquest
  std::optional<rewards::Conquest> conquest;        // what the player would get for leaving the running conquest now
  int conquestGold = 0, conquestMod = 0;            // earned in a conquest, but not yet sent to the client
  int conquestBalance = 0;                          // see ConquestLogin
  int clanAttendanceWeek = 0, clanMissionWeek = 0;  // weeks in which the player last took these rewards

  int language = 1;  // at the last login; a value of Lang
  engine::Date created;
  engine::Date superPassEnd = engine::Date::fromUnix(0);
  std::map<int, engine::Date> banners;  // by id: when they were won

  int day = 0;  // day of the player's last visit, as dayOf counts
  bool attendanceTold = false;
  std::vector<Mission> missions;        // of `day`
  std::vector<EarlierDay> earlierDays;  // the last days of visits, without `day`
  DailyOffer todaysHero;
  std::vector<WorldMission> worldMissions;  // of the week of `day`
  engine::Date foolsBoxOpens;
  engine::Date lastEventGifts;  // until when the gifts of EventList::PUSH were sent, see sendEventGifts

  std::vector<MessageData> mail;  // also has the last ones that have expired, see mailboxOf
  std::int64_t mailsSent = 0;

  League league;
  std::optional<RunningBattle> battle;
  std::map<std::string, int> bestScores;  // by the name of the ranking
  std::map<std::string, int> summonWins;  // by boss and rank
  std::vector<Tally> tallies;
  std::int64_t roundsHeld = 0, summonDamage = 0;
  std::array<Season, 2> seasons;  // of the week, and of the month

  FIELDS_WITH(PlayerState, lastLogin, lastReviews, conquestStake, conquest, conquestGold, conquestMod, conquestBalance,
              clanAttendanceWeek, clanMissionWeek, language, created, superPassEnd, banners, day, attendanceTold,
              missions, earlierDays, todaysHero, worldMissions, foolsBoxOpens, lastEventGifts, mail, mailsSent, league,
              battle, bestScores, summonWins, tallies, roundsHeld, summonDamage, seasons)

  void gain(const Goods& goods, const GameTables& tables);
  void pay(const Goods& price);  // refuses if something is missing
  // Sends currencies by mail.
  void send(RecordTypes::Place from, const Goods& gift, const std::string& subject = "",
            const std::string& contents = "");

  HeroInfo& hero(int id);                               // refuses if the player doesn't own it
  std::vector<HeroInfo> team(lineup::Kind kind) const;  // without the empty slots
  Ids skins(lineup::Kind kind) const;                   // by slot; 0: no skin

  bool hasCleared(const GameTables& tables, int stage) const;

  Feats feats(const GameTables& tables) const;  // counters for missions, lessons and research goals
};

Account newAccount(const std::string& nickname, const GameTables& tables);
