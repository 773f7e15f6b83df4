// A running conquest, as the server tells it.
#pragma once

#include <string>
#include <vector>

#include "engine/base/date.h"
#include "engine/base/fields.h"

struct ConquestGameData {
  enum SignalKind : int { None = 0, Battle = 1, Help = 2 };

  struct Stage {
    int id = 0;
    int progress = 0;    // see ConquestScript::goal
    int play_count = 0;  // how many fight there now
    SignalKind signal = None;
    int signal_number = 0;    // of the member who gave it, as on the cards: from 1
    bool stage_lock = false;  // it isn't open yet
    int mission = 0;
    int buff = 0;               // the party's, once the stage is conquered
    int named_id = 0;           // the boss
    std::string named_hp = {};  // what is left of it and of its parts: "1500,300,300,0,0,0,0,0,0"
    FIELDS(id, progress, play_count, signal, signal_number, stage_lock, mission, buff, named_id, named_hp)
    bool operator==(const Stage&) const = default;

    int bossShare() const { return 100 - progress; }  // percent that are left of it: all screens and battles go by this
  };

  struct Member {
    std::string nickname;
    int stars = 0;
    int battles = 0, victories = 0;
    int stage = 0;         // where he fights now; 0 for nowhere
    int wounds = 0;        // that he has struck the boss there until now
    int doubled = 0;       // of them: for parts that a friend had torn off just before him
    std::string worn;      // likewise its parts, in the order of named_hp: "300,0"
    std::string torn;      // those that have fallen to him, by their places there: "1,3"
    int action_point = 0;  // what is left
    int next_point = 0;    // seconds until one returns; 0 when none is missing
    FIELDS(nickname, (stars, "contribute"), battles, victories, stage, wounds, doubled, worn, torn, action_point,
           next_point)
  };

  // What a boss has lost to a player in his battle until now.
  struct Blows {
    int wounds = 0;
    std::string worn = {}, torn = {};  // as in Member
    bool operator==(const Blows&) const = default;
  };

  // One battle that is over.
  struct Record {
    int id = 0;  // the stage
    bool result = false;
    std::string nickname;
    engine::Date time;
    FIELDS(id, result, nickname, time)
    bool operator==(const Record&) const = default;
  };

  float time = 0;  // seconds that are left
  int fury = 0;    // percent
  std::vector<Stage> stages;
  std::vector<Member> members;
  std::vector<Record> records;  // the earliest first
  FIELDS(time, fury, stages, members, records)
};
