// The battle log as text. A command is one line, "kind,frame,target,type&parameter,parameter:".
// Reading needs no scene and no manager, so the server's thread may do it too.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/commands/command.h"
#include "core/base/game_object.h"

struct CommandPacket {
  Command::KIND kind = Command::GAME_PLAY;
  int frameCount = 0;
  std::string target;
  Command::Type command = Command::commandPlaySkill0;
  std::vector<std::string> parameter;

  // Returns the parameters as a record whose units are nullptr. A value that is missing or can't be converted is read
  // as 0, false or "".
  template <commands::Record Record>
  Record as() const {
    return values().withoutUnits<Record>();
  }
  CommandParameters values() const;
};

namespace HelperCommand {

// Returns the command's line, with the current frame of the battle clock.
std::string buildLog(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p);

// Reads a line without its ":". nullopt if its first four fields are invalid; the parameters aren't checked.
std::optional<CommandPacket> buildCommandPacket(std::string_view line);
// Returns the lines of a battle log, each without its ":". Text after the last ":" is ignored.
std::vector<std::string_view> linesOf(std::string_view log);

}  // namespace HelperCommand
