// All that missions, lessons and research goals are judged by. The server fills it from its account, the client from
// what it was told.
#pragma once

#include <array>
#include <set>
#include <string>
#include <vector>

#include "data/player/record_info.h"
#include "data/tables/stage_data_script.h"
#include "rules/goals.h"
#include "rules/things.h"

struct Feats : RecordInfo, SchoolInfo {
  int exp = 0, gold = 0, chip = 0, ball = 0;
  bool hasBegunSchool = false;
  std::set<int> stages;                                              // the completed ones
  std::array<int, StageDataScript::CHALLENGE_MAX + 1> challenges{};  // in how many stages each is won, from 1 on

  // Owned kinds by rank. Each counts once, however many copies there are.
  std::array<int, thing::MAX> mods{}, items{}, sprays{}, skins{};
  std::array<int, 10> legendaryItems{};  // by grade; 0 for any
};

// What lessons and research goals ask alike. 0 asks for nothing, and so does the grade "0".
struct Bests {
  int stage = 0;
  int challenge = 0;  // 103: the third
  int defenceRound = 0;
  int boss = 0;
  std::vector<std::string> league, summon, conquest;  // grades, of which the highest counts
};
void ask(std::vector<Progress>& goals, const Bests& bests, const Feats& feats);
