// The state of a running conquest, as the server sends it.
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
    int play_count = 0;  // players who are fighting there now
    SignalKind signal = None;
    int signal_number = 0;    // number of the member who gave the signal, from 1, as on the members' cards
    bool stage_lock = false;  // not open yet
    int mission = 0;
    int buff = 0;               // id of the buff that the party gets for conquering the stage
    int named_id = 0;           // id of the boss
    std::string named_hp = {};  // hit points left to the boss and its parts: "1500,300,300,0,0,0,0,0,0"
    FIELDS(id, progress, play_count, signal, signal_number, stage_lock, mission, buff, named_id, named_hp)
    bool operator==(const Stage&) const = default;

    // Percent of the boss's hit points that are left.
    int bossShare() const { return 100 - progress; }
  };

  struct Member {
    std::string nickname;
    int stars = 0;
    int battles = 0, victories = 0;
    int stage = 0;         // id of the stage where the member is fighting; 0: none
    int action_point = 0;  // points left
    int next_point = 0;    // seconds until a point is added; 0 if none is missing
    FIELDS(nickname, (stars, "contribute"), battles, victories, stage, action_point, next_point)
  };

  // What a battle has gained for its player.
  struct Gain {
    int stage = 0;  // id of the stage
    bool won = false;
    int progress = 0;  // added to the stage's progress
    int stars = 0;     // can still grow while others fight for the same stage
    bool hasDoneMission = false;
    bool hasConquered = false;  // whether the battle has conquered the stage, or helped to
    // Whether the battle had nothing to add, because the stage or the game was decided first. It is no defeat, and its
    // action point is returned.
    bool isVoid = false;
    // From all the player's battles at the stage: percent of its goal, such as the damage to its boss; and the stars.
    int percentThere = 0, starsThere = 0;
    FIELDS(stage, won, progress, stars, hasDoneMission, hasConquered, isVoid, percentThere, starsThere)
    bool operator==(const Gain&) const = default;
  };

  // A finished battle.
  struct Record {
    int id = 0;  // id of the stage
    bool result = false;
    std::string nickname;
    engine::Date time;
    FIELDS(id, result, nickname, time)
    bool operator==(const Record&) const = default;
  };

  float time = 0;  // seconds left
  int fury = 0;    // the king's, in percent
  std::vector<Stage> stages;
  std::vector<Member> members;
  std::vector<Record> records;  // oldest first
  FIELDS(time, fury, stages, members, records)
};
