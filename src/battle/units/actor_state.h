// The states of a unit, and the transitions allowed between them.
#pragma once

enum class ActorState {
  INIT = 0,
  IDLE = 1,  // standing outside of a fight, or held by a debuff
  MOVE = 2,
  DEATH = 3,
  DAMAGE = 4,  // flinching
  CHEER = 5,
  SKILL0 = 6,  // the three normal attacks
  SKILL1 = 7,
  SKILL2 = 8,
  SKILLHARD = 9,
  SKILL_FIX = 10,
  SKILL_SELECT = 11,
  ESCAPE = 12,  // backing away from a target that came too close
  FEARRUN = 13,
  COME = 14,  // the entrance
  SKILL_CHAIN = 15,
  SUMMON_TURN = 16,
  REVIVAL = 17,
  DEATH_DEALY = 18,  // death of a hero in a defence, where a card can revive him
  KNOCKBACK = 19,
  KNOCKDOWN = 20,
  CHAINKNOCKDOWN = 21,
  IDLE_BATTLE = 22,
};

template <class... States>
constexpr bool isOneOf(ActorState state, States... states) {
  return ((state == states) || ...);
}

bool mayFollow(ActorState current, ActorState next);
