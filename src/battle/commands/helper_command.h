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

  // What the parameters say, without their units. What is missing, or says nothing of the kind, reads as 0.
  template <commands::Record Record>
  Record as() const {
    return values().withoutUnits<Record>();
  }
  CommandParameters values() const;
};

namespace HelperCommand {

// The command's line, at the battle clock's present frame.
std::string buildLog(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p);

// A line without its ":". None when its four fields can't be read; the parameters are not judged.
std::optional<CommandPacket> buildCommandPacket(std::string_view line);
// The lines of a battle log, each without its ":". What follows the last ":" is no line.
std::vector<std::string_view> linesOf(std::string_view log);

}  // namespace HelperCommand
