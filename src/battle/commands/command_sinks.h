// Where sent commands go in each mode of the bus.
#pragma once

#include <string>

#include "battle/commands/command.h"
#include "core/base/game_object.h"

// Runs the commands, without recording them.
class CommandLocal : public ICommand {
 public:
  void send(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p) override;
};

// Records each command before running it, so that the commands that its handler sends come after it.
class CommandLocalLog : public ICommand {
 public:
  void send(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p) override;
  void close() override;
  void reset() override { game_play_sb.clear(); }

 private:
  std::string hero_info_sb, start_direction_sb, game_play_sb;
};

// Drops all commands.
class CommandClient : public ICommand {
 public:
  void send(Command::KIND, const GameObject&, Command::Type, const CommandParameters&) override {}
};

// Runs the commands and sends them to the other players.
class CommandHost : public ICommand {
 public:
  void send(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p) override;
};
