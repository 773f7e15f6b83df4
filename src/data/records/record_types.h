// Types for the records that a device keeps of an account. RecordManager inherits them.
#pragma once

#include <string>
#include <vector>

#include "engine/base/date.h"
#include "engine/base/fields.h"
#include "rules/things.h"

struct RecordTypes {
  using Kind = thing::Kind;  // kinds of things that can be received
  static constexpr std::size_t kindCount = 10;
  static bool isAmount(Kind kind) { return kind < Kind::Mod; }

  // Where something was received. The comments describe the text that is stored with it; its parts are separated by
  // commas. "mail": the mail's subject and contents.
  enum class Place {
    None = -1,  // not recorded
    World = 0,  // the stage and its progress
    League = 1,
    Summon = 2,   // the boss and the rank
    Defence = 3,  // the first and the last round
    Ball = 4,
    BallSuper = 5,
    LeagueBox = 6,  // "1"
    MessageAdmin = 7,
    Attendance = 8,  // mail
    Mission = 9,     // its slot and the mission
    Research = 10,   // the goal
    RelayStationToday = 11,
    RelayStationGoods = 12,
    LeagueWeekend = 13,    // mail
    WorldFirstClear = 14,  // the stage and its progress
    ClanAttendance = 15,
    ClanMission = 16,  // the mission
    ToChips = 17,      // "mod", "item" or "Spray"
    Exploration = 18,  // the hero and the number of rewards
    SummonLoot = 19,   // the boss and the rank
    Fellowship = 20,   // the person's name and the new level
    Combination = 21,  // "hero", "item" or "mod"
    StageRandomBall = 22,
    StageWeekMission = 23,  // the mission
    ClickSchool = 24,       // the lesson
    EventPush = 25,         // mail
    EventReview = 26,       // mail
    EventWordPoint = 27,    // mail
    EventWord = 28,         // mail
    Package = 29,           // the product
    WeeklyReward = 30,
    MonthlyReward = 31,
    EventAprilFoolLulu = 32,  // mail
    EventAprilFoolBox = 33,
    Conquest = 34,
  };

  struct ItemInfo {
    Kind kind = Kind::Gold;
    int id = 0;     // 0 for amounts
    int count = 0;  // the amount, or how many copies
    FIELDS(kind, id, count)
  };

  // Things that were received together.
  struct GetInfo {
    std::string dateString;  // local time
    Place place = Place::None;
    std::string data;
    std::vector<ItemInfo> itemInfo;  // with one entry for each currency and each id
    FIELDS(dateString, place, data, itemInfo)

    // The earliest date if the text is invalid.
    engine::Date getDate() const { return engine::parseDate(dateString).value_or(engine::Date()); }
    // Ignores values of 0 or less.
    void addItem(Kind kind, int value);
  };

  // Story scenes that battles show only once.
  enum EventRecordKind {
    DEFENCE_ROUND_START = 0,  // value: the last round for which it was shown
    DEFENCE_BUFF_SELECT = 1,
    KIND_MAX = 2,
  };

  struct NoticeData {
    int number = 0;
    std::string title;
    engine::Date date;
    bool read = false;
    FIELDS(number, title, date, read)
  };
};
