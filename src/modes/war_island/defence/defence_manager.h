// The rounds of the defence. So far only where a run begins, and whom a card calls back.
#pragma once

#include "core/base/game_object.h"
#include "core/base/singleton.h"

class CommandParameters;
class DefenceBuffScript;

class DefenceManager : public Singleton<DefenceManager> {
  COMPONENT(DefenceManager, Singleton<DefenceManager>)

  int startRound = 1;
  int round = 1;
  int lastClearRound = 0;
  int envKind = 0;
  // The round's clock stands between two rounds, but not while the last enemies are awaited.
  bool isRoundTimePause = true;
  bool isStop = false;
  bool isRedTeamDieWait = false;

  void SetStartRound(int first) { startRound = round = first; }
  void commandDefenceBuff(const CommandParameters&) {}  // no cards are dealt yet
  // The hero that a card is for; none when it is for all.
  GameObject getBuffTarget(const DefenceBuffScript& card) const;
  // The first wave of a round: each has three, each tenth only one.
  static int calculationWave(int of) { return of / 10 * 28 + std::max(0, of % 10 * 3 - 2); }
  // A run begins at most five rounds before the record.
  static int calculationStartRound(int record) { return std::max(1, record - record % 5 + 1); }
};
