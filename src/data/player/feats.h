// The data by which missions, lessons and research goals are judged. The server fills them in from the account, the
// client from the server's replies.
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
  std::set<int> stages;  // completed stages
  // By challenge, from 1: the number of stages in which it was won.
  std::array<int, StageDataScript::CHALLENGE_MAX + 1> challenges{};

  // Numbers of different things that the player owns, by rank. Copies don't count.
  std::array<int, thing::MAX> mods{}, items{}, sprays{}, skins{};
  std::array<int, 10> legendaryItems{};  // by grade; 0: any grade
};

// Conditions that lessons and research goals have in common. 0 and the grade "0" mean no condition.
struct RequiredResults {
  int stage = 0;
  int challenge = 0;  // 100 + the challenge's number
  int defenceRound = 0;
  int boss = 0;
  std::vector<std::string> league, summon, conquest;  // grades; the highest one counts
};
void ask(std::vector<Progress>& goals, const RequiredResults& bests, const Feats& feats);
