// Where sent commands go in each mode of the bus.
#pragma once

#include <string>

#include "battle/commands/command.h"
#include "core/base/game_object.h"

// Carries them out, and no more.
class CommandLocal : public ICommand {
 public:
  void send(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p) override;
};

// Writes each one down before it is carried out, so that what its handler sends comes behind it.
class CommandLocalLog : public ICommand {
 public:
  void send(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p) override;
  void close() override;
  void reset() override { game_play_sb.clear(); }

 private:
  std::string hero_info_sb, start_direction_sb, game_play_sb;
};

// Drops them.
class CommandClient : public ICommand {
 public:
  void send(Command::KIND, const GameObject&, Command::Type, const CommandParameters&) override {}
};

// Carries them out and passes them on to the other players.
class CommandHost : public ICommand {
 public:
  void send(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p) override;
};
