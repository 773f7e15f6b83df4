// Run commands that were decided elsewhere: in a recorded battle, or by another player. Each line is checked as it
// comes in; one that is damaged or foreign is refused with a warning, and the others run without it.
#pragma once

#include <string_view>
#include <vector>

#include "battle/commands/helper_command.h"
#include "core/base/game_object.h"

class ICommandManager {
 public:
  virtual ~ICommandManager() = default;

  // Those of that kind that come next.
  void updateCommand(Command::KIND kind);
  // All that are due by that frame.
  void updateCommand(int frameCount);
  // The battle would send such a command now. If the recording did so in this frame too, this is the point within the
  // frame where that line belongs: it runs, behind those before it. Timers and nested commands so keep their order.
  void takeCue(const GameObject& go, Command::Type command);

  bool isChainAttackHeld = false;
  // What the hits of that attacker add up to, in the chain attack that plays at that frame.
  int comingChainDamage(const GameObject& attacker, int frameCount) const;

 protected:
  void accept(std::string_view line);

  std::vector<CommandPacket> commandPacket;
  std::size_t updateStartIndex = 0;  // the next to run

 private:
  void runNext();

  int running_ = 0;  // handlers, one within the other
};

class CommandLogManager : public ICommandManager {
 public:
  explicit CommandLogManager(std::string_view log);

 private:
  void dropLinesOutOfTime();
};

class CommandNetworkManager : public ICommandManager {
 public:
  enum MODE { HOST = 0, CLIENT = 1 };

  explicit CommandNetworkManager(MODE role) : mode(role) {}

  // A line as the host sent it. A host listens to nobody.
  void addPacket(std::string_view message);
  static std::string_view lineOf(std::string_view message) { return message.substr(0, message.find_first_of(":>")); }
  bool isLog() const { return mode == CLIENT && !commandPacket.empty(); }
  // This player takes over, once all that the old host sent has run.
  void changeHost();
  bool isHostReady() const { return mode == HOST && updateStartIndex == commandPacket.size(); }

 private:
  MODE mode;
};
