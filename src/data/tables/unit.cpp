/*
 * Answers questions about the kinds of units with one list of kinds per question, and matches an
 * immunity with the buff that it stops. The lists overlap, and some questions are built from
 * others, so a change to one list can change several answers. A new kind must be checked against
 * each of them.
 */
#include "data/tables/unit.h"

#include "data/tables/buff_kind.h"

namespace {

template <class... Kinds>
bool isOneOf(Unit::KIND kind, Kinds... kinds) {
  // Compares from left to right and stops at the first match.
  return ((kind == kinds) || ...);
}

}  // namespace

using enum Unit::KIND;

bool Unit::isAttackableKind(KIND kind) { return isMobKind(kind) || isObjectDestroyKind(kind); }
bool Unit::isMobKind(KIND kind) { return isOneOf(kind, MOB, MIDDLEBOSS, BOSS, SUPERMONSTER); }
// Lists the exceptions, unlike its neighbours: a kind that is added to the enum counts as movable
// until it is named here.
bool Unit::isMovableKind(KIND kind) { return !isOneOf(kind, OBJECT_DONTDESTROY, OBJECT_DESTROY, SUPERMONSTER_PARTS); }
bool Unit::hasAI(KIND) { return true; }
bool Unit::isObject(KIND kind) { return isOneOf(kind, OBJECT_DONTDESTROY, OBJECT_DESTROY, INTERACTION); }
// Includes the parts of a supermonster, which isObject doesn't count as objects.
bool Unit::isObjectDestroyKind(KIND kind) { return isOneOf(kind, OBJECT_DESTROY, SUPERMONSTER_PARTS); }
bool Unit::hasSkill3And4(KIND kind) { return isOneOf(kind, HERO, MIDDLEBOSS, BOSS, SUPERMONSTER); }
bool Unit::isLowUnit(KIND kind) { return isOneOf(kind, MOB, OBJECT_DESTROY, HUNTER, SUPERMONSTER_PARTS); }
// Builds on hasSkill3And4, so a kind added there also becomes a target of chain attacks.
bool Unit::isChainAttackTarget(KIND kind) { return hasSkill3And4(kind) || kind == NPC; }
bool Unit::isHeroDirectionKind(KIND kind) { return isOneOf(kind, HERO, NPC); }

// Each immunity stops exactly one kind of buff; NONE stops nothing.
bool Unit::IsResistanceBuff(RESISTANCE resistance, BUFF_KIND kind) {
  switch (resistance) {
    case RESISTANCE::PROVOKE: return kind == BUFF_KIND::BUFF_PROVOKE;
    case RESISTANCE::STUN: return kind == BUFF_KIND::BUFF_STUN;
    case RESISTANCE::FEAR: return kind == BUFF_KIND::BUFF_FEAR;
    case RESISTANCE::SLEEP: return kind == BUFF_KIND::BUFF_SLEEP;
    case RESISTANCE::SILENCE: return kind == BUFF_KIND::BUFF_SILENCE;
    case RESISTANCE::DONT_MOVE: return kind == BUFF_KIND::BUFF_DONT_MOVE;
    case RESISTANCE::PULLING: return kind == BUFF_KIND::BUFF_PULLING;
    case RESISTANCE::KNOCK_BACK: return kind == BUFF_KIND::BUFF_KNOCK_BACK;
    default: return false;
  }
}

std::string nameOf(Unit::BUFF_KIND kind) { return engine::nameOf(kind); }
