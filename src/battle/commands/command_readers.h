// Readers of commands that were decided elsewhere: in a recorded battle, or by another player.
#pragma once

#include <string_view>
#include <vector>

#include "battle/commands/helper_command.h"

class ICommandManager {
 public:
  virtual ~ICommandManager() = default;
  // Runs the next commands, as long as they are of this kind.
  void updateCommand(Command::KIND kind);
  // Runs all commands that are due by this frame.
  void updateCommand(int frameCount);

 protected:
  void accept(std::string_view line);  // skips a line that can't be read
  std::vector<CommandPacket> commandPacket;
  std::size_t updateStartIndex = 0;  // index of the next command to run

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

  void addPacket(std::string_view message);  // takes a line from the host; ignored if this player is the host
  bool isLog() const { return mode == CLIENT && !commandPacket.empty(); }
  // Makes this player the host, as soon as all commands of the old host have run.
  void changeHost();
  bool isHostReady() const { return mode == HOST && updateStartIndex == commandPacket.size(); }

 private:
  MODE mode;
};
