#include "battle/commands/helper_command.h"

#include <cstdlib>

#include "battle/commands/command_manager.h"
#include "battle/commands/command_name.h"
#include "engine/base/format.h"
#include "engine/base/math.h"
#include "engine/base/number.h"
#include "engine/base/split.h"

using namespace engine;

namespace {

// Cuts the value to two decimals, toward zero. The text of the float counts, so that 0.29999998 becomes 0.3.
float cut(float value) { return float(truncated(parseFloat(toText(value)).value_or(0) * 100)) / 100; }

// Replaces the separators of the battle log, which has no escapes: a nickname must not end the line or add a parameter.
// If the command has only this parameter, commas stay, because it may be a list.
std::string asWritten(std::string text, bool isAlone) {
  for (char& c : text)
    if (c == ':' || c == '&' || (c == ',' && !isAlone)) c = '_';
  return text;
}

}  // namespace

CommandParameters CommandPacket::values() const {
  CommandParameters p;
  for (const std::string& text : parameter) p.add(text);
  return p;
}

namespace HelperCommand {

std::string buildLog(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p) {
  std::string line = format("{0},{1},{2},{3}", int(kind), CommandManager::Instance()->getNowFrameCount(),
                            CommandName::of(go), int(command));
  for (int i = 0; i < p.size(); ++i) {
    line += i == 0 ? '&' : ',';
    line += p.isFloat(i) ? toText(cut(p.asFloat(i))) : asWritten(p.asText(i), p.size() == 1);
  }
  return line + ':';
}

std::optional<CommandPacket> buildCommandPacket(std::string_view line) {
  const std::size_t headEnd = line.find('&');
  const std::vector<std::string_view> head = split(line.substr(0, headEnd), ',');
  if (head.size() != 4) return std::nullopt;
  const std::optional<int> kind = parseInt(head[0]), frame = parseInt(head[1]), type = parseInt(head[3]);
  if (!kind || !frame || !type) return std::nullopt;

  CommandPacket packet{Command::KIND(*kind), *frame, std::string(head[2]), Command::Type(*type), {}};
  if (headEnd != line.npos)
    for (const std::string_view text : split(line.substr(headEnd + 1), ',')) packet.parameter.emplace_back(text);
  return packet;
}

std::vector<std::string_view> linesOf(std::string_view log) {
  std::vector<std::string_view> lines = split(log, ':');
  lines.pop_back();
  return lines;
}

}  // namespace HelperCommand
