// A change to a battle that a replay must repeat isn't made directly, but sent as a command:
//
//   Command::send(unit, commands::Push{.direction = away, .distance = 2});
//
// Its values are a record (record.h), which its handler takes: `void commandPlayPush(const commands::Push& push)`.
// The sender checks and draws the random numbers; the handler only applies. In play the handler runs inside `send`.
// In a replay, sent commands are dropped, and the recorded ones run in their place.
#pragma once

#include <memory>

#include "battle/commands/command_parameters.h"
#include "core/base/game_object.h"

class ICommand;

class Command {
 public:
  // The part of the battle log that a command belongs to.
  enum KIND : int { HERO_INFO = -2, START_DIRECTION = -1, GAME_PLAY = 0 };

  // A new type also needs a record, a handler, and a line in command_dispatch.cpp.
  enum Type : int {
    commandPlaySkill0 = 0,
    commandPlaySkill1 = 1,
    commandPlaySkill2 = 2,
    commandPlaySkill3 = 3,
    commandPlaySkill4 = 4,
    commandMoveTarget = 5,
    commandUpdateStat = 6,
    commandDoDamageEvent = 7,
    commandPlayKnockBack = 8,
    commandFadeoutMob = 9,
    commandCheckDie = 11,
    commandChangeHero = 12,
    commandPlayHeroScene = 13,
    commandRemoveActiveBuff = 14,
    commandAddActiveBuff = 15,
    commandChangeHost = 16,
    commandSetLocalPosition = 17,
    commandChargeAttack = 18,
    commandPlaySkillHard = 21,
    commandChangePosition = 22,
    commandPlayKnockDown = 23,
    commandPlayPush = 24,
    commandBlueInfo = 25,
    commandRedInfo = 26,
    commandStartDirection = 27,
    commandLeagueInfo = 28,
    commandPlayChainAttack = 30,
    commandPlayTurn = 31,
    commandManualMove = 32,
    commandDefenceRound = 33,
    commandRevival = 34,
    commandDefenceBuff = 35,
    commandOpenSupplyBox = 36,
    commandRemovePassiveBuff = 37,
    commandAddPassiveBuff = 38,
    commandUnitID = 39,
    commandCRC = 40,
  };

  static void send(KIND kind, const GameObject& go, Type command, const CommandParameters& p = {});
  static void send(const GameObject& go, Type command, const CommandParameters& p = {}) {
    send(GAME_PLAY, go, command, p);
  }
  template <commands::Record Record>
  static void send(const GameObject& go, const Record& record) {
    send(GAME_PLAY, go, Record::command, record);
  }

  static void setCommand(std::shared_ptr<ICommand> sink);
  // Copies the battle log, as recorded so far, to UIDataManager; recording goes on.
  static void close();
  // Deletes the recorded commands of the fight, and keeps those of the teams and the opening.
  static void resetGamePlay();
};

// Receives the commands that are sent. The mode of the bus decides which sink is installed.
class ICommand {
 public:
  virtual ~ICommand() = default;
  virtual void send(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p) = 0;
  virtual void close() {}
  virtual void reset() {}
};
