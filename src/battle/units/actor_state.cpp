#include "battle/units/actor_state.h"

using enum ActorState;

bool mayFollow(ActorState current, ActorState next) {
  const bool rests = isOneOf(next, IDLE, IDLE_BATTLE);
  const bool dies = isOneOf(next, DEATH, DEATH_DEALY, REVIVAL);
  const bool ends = rests || dies || next == CHEER;
  const bool falls = isOneOf(next, KNOCKDOWN, CHAINKNOCKDOWN);
  const bool breaksOff = ends || falls || isOneOf(next, KNOCKBACK, SKILL_CHAIN);

  switch (current) {
    case INIT:
    case MOVE:
    case COME: return next != INIT;
    case IDLE:
    case IDLE_BATTLE:
    case DAMAGE: return next != INIT && next != current;
    case CHEER: return next == IDLE;

    case SKILL0:
    case SKILL1:
    case SKILL2:
    case SKILLHARD:
    case SKILL_FIX:
    case SKILL_SELECT: return breaksOff || next == FEARRUN;
    case SKILL_CHAIN: return rests || dies || next == INIT;
    case SUMMON_TURN: return ends || falls;

    case ESCAPE:
    case FEARRUN: return breaksOff || isOneOf(next, MOVE, FEARRUN, COME);
    case KNOCKBACK: return breaksOff || next == COME;
    case KNOCKDOWN: return ends || falls || next == COME;
    case CHAINKNOCKDOWN: return ends;

    case DEATH:
    case DEATH_DEALY: return next == REVIVAL;
    case REVIVAL: return next == INIT;
  }
  return false;
}
