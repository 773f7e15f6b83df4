// Records of the commands for attacks and skills.
#pragma once

#include "battle/commands/command.h"
#include "engine/base/math.h"

namespace commands {

// A normal attack: commandPlaySkill0 to 2.
struct Attack {
  engine::Vec3 place{};  // of the caster
  UnitOr<0> target{};
  int roll = 0;  // 0 to 99; decides whether the unit shouts
};

// A skill: commandPlaySkill3, commandPlaySkill4 and commandPlaySkillHard.
struct Cast {
  engine::Vec3 place{};  // of the caster
  UnitOr<0> target{};
};

struct ChainAttack {
  static constexpr Command::Type command = Command::commandPlayChainAttack;

  struct Fighter {
    UnitOr<-1> unit{};
    engine::Vec3 place{};
  };

  Fighter first{}, second{}, finish{}, target{};
  int roll = 0;
  int form = 0;  // the sender's setting; 1: the whole cut-scene
  bool isForced = false;
};

}  // namespace commands
