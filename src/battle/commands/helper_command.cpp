#include "battle/commands/helper_command.h"

#include <charconv>
#include <cstdlib>
#include <ranges>

#include "battle/commands/command_manager.h"
#include "battle/commands/command_name.h"
#include "battle/commands/command_types.h"
#include "engine/base/number.h"
#include "engine/base/split.h"

using namespace engine;

namespace {

constexpr int floatDigits = 7;                                         // of a float as text
constexpr int latestMoment = 600 * CommandManager::COMMAND_FRAMERATE;  // twice the time limit

void appendInt(std::string& log, int value) {
  char digits[12];
  log.append(digits, std::to_chars(digits, std::end(digits), value).ptr);
}

// What the float's text says, so that 0.29999998 counts as 0.3.
float asWritten(float value) {
  char text[24];
  std::from_chars(text, std::to_chars(text, std::end(text), value, std::chars_format::general, floatDigits).ptr, value);
  return value;
}

// Cut to two decimals, toward zero.
void appendFloat(std::string& log, float value) {
  const std::int64_t hundredths = truncated(asWritten(value) * 100);
  const int fraction = int(std::abs(hundredths) % 100);
  if (hundredths < 0) log += '-';
  appendInt(log, int(std::abs(hundredths) / 100));
  if (fraction == 0) return;
  log += '.';
  log += char('0' + fraction / 10);
  if (fraction % 10 != 0) log += char('0' + fraction % 10);
}

// The battle log knows no escapes: a nickname must not end its line or add a parameter.
void appendText(std::string& log, const std::string& text, std::string_view separators) {
  for (const char c : text) log += separators.find(c) == separators.npos ? c : '_';
}

void appendParameter(std::string& log, CommandType::Shape shape, const CommandParameters& p, int i) {
  switch (shape) {
    case CommandType::Int: return appendInt(log, p.asInt(i));
    case CommandType::Float: return appendFloat(log, p.asFloat(i));
    case CommandType::Bool: return appendText(log, p.asBool(i) ? "True" : "False", "");
    case CommandType::Unit:
    case CommandType::Name: return appendText(log, p.asText(i), ",&:");
    case CommandType::Rest: return appendText(log, p.asText(i), "&:");
  }
}

}  // namespace

CommandParameters CommandPacket::values() const {
  CommandParameters p;
  for (const std::string& text : parameter | std::views::take(CommandParameters::capacity)) p.add(text);
  return p;
}

namespace HelperCommand {

std::string buildLog(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p) {
  std::string line;
  appendLog(line, kind, go, command, p);
  return line;
}

void appendLog(std::string& log, Command::KIND kind, const GameObject& go, Command::Type command,
               const CommandParameters& p) {
  appendInt(log, kind);
  log += ',';
  appendInt(log, CommandManager::Instance()->getNowFrameCount());
  log += ',';
  log += CommandName::of(go);
  log += ',';
  appendInt(log, command);

  const CommandType* type = CommandType::of(command);
  for (int i = 0; i < p.size(); ++i) {
    log += i == 0 ? '&' : ',';
    appendParameter(log, type ? type->shapeOf(i) : CommandType::Rest, p, i);
  }
  log += ':';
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

void appendMoments(std::string& log, const std::vector<int>& frames) {
  for (std::size_t i = 0; i < frames.size(); ++i) {
    if (i > 0) log += ',';
    appendInt(log, frames[i]);
  }
}

std::vector<int> momentsOf(std::string_view log) {
  std::vector<int> frames;
  for (const std::string_view text : split(log.substr(withoutMoments(log).size()), ',')) {
    const std::optional<int> frame = parseInt(text);
    if (!frame || *frame < (frames.empty() ? 0 : frames.back()) || *frame > latestMoment) break;
    frames.push_back(*frame);
  }
  return frames;
}

std::string_view withoutMoments(std::string_view log) {
  const std::size_t lastLineEnd = log.rfind(':');
  return lastLineEnd == log.npos ? log : log.substr(0, lastLineEnd + 1);
}

}  // namespace HelperCommand
