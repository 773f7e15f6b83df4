// Run commands that were decided elsewhere: in a recorded battle, or by another player.
#pragma once

#include <string_view>
#include <vector>

#include "battle/commands/helper_command.h"

class ICommandManager {
 public:
  virtual ~ICommandManager() = default;
  // Those of that kind that come next.
  void updateCommand(Command::KIND kind);
  // All that are due by that frame.
  void updateCommand(int frameCount);

 protected:
  void accept(std::string_view line);  // one that can't be read is left out
  std::vector<CommandPacket> commandPacket;
  std::size_t updateStartIndex = 0;  // the next to run

 private:
  void runNext();
};

class CommandLogManager : public ICommandManager {
 public:
  explicit CommandLogManager(std::string_view log);
};

class CommandNetworkManager : public ICommandManager {
 public:
  enum MODE { HOST = 0, CLIENT = 1 };
  explicit CommandNetworkManager(MODE role) : mode(role) {}

  void addPacket(std::string_view message);  // a line as the host sent it; a host listens to nobody
  bool isLog() const { return mode == CLIENT && !commandPacket.empty(); }
  // This player takes over, once all that the old host sent has run.
  void changeHost();
  bool isHostReady() const { return mode == HOST && updateStartIndex == commandPacket.size(); }

 private:
  MODE mode;
};
