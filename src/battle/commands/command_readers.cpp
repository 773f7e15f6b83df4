#include "battle/commands/command_readers.h"

#include <algorithm>
#include <climits>

#include "battle/commands/command_manager.h"
#include "battle/commands/command_name.h"
#include "battle/commands/command_types.h"
#include "battle/units/hit_event.h"
#include "engine/base/format.h"
#include "engine/base/log.h"

using namespace engine;

namespace {

constexpr std::size_t quotedLength = 60;  // of a line in a warning

void refuse(std::string_view line, std::string_view why) {
  logWarning(format("a line of the battle log is refused, {0}: {1}", why, line.substr(0, quotedLength)));
}

void refuse(const CommandPacket& packet, std::string_view why) {
  refuse(format("{0},{1},{2},{3}", int(packet.kind), packet.frameCount, packet.target, int(packet.command)), why);
}

// The teams and the opening come before the clock runs, and before objects have their ids.
bool isOfSetUp(const CommandPacket& packet) { return packet.kind != Command::GAME_PLAY; }

constexpr int chainAttackFrames = 3;  // of the battle log, at most

bool isChainHit(const CommandPacket& packet) {
  return packet.command == Command::commandDoDamageEvent && packet.as<HitEvent>().chain;
}

}  // namespace

void ICommandManager::accept(std::string_view line) {
  std::optional<CommandPacket> packet = HelperCommand::buildCommandPacket(line);
  if (!packet) return refuse(line, "it can't be read");
  const CommandType* type = CommandType::of(packet->command);
  if (!type || type->kind != packet->kind) return refuse(line, "there is no such command");
  if (!type->read(*packet)) return refuse(line, "its parameters don't fit");
  if (packet->frameCount < 0) return refuse(line, "it is out of time");
  if (isOfSetUp(*packet) && std::ranges::count(commandPacket, packet->command, &CommandPacket::command) > 0)
    return refuse(line, "a battle is set up once");
  commandPacket.push_back(std::move(*packet));
}

void ICommandManager::updateCommand(Command::KIND kind) {
  while (updateStartIndex < commandPacket.size() && commandPacket[updateStartIndex].kind == kind) runNext();
}

void ICommandManager::updateCommand(int frameCount) {
  while (updateStartIndex < commandPacket.size() && commandPacket[updateStartIndex].frameCount <= frameCount) {
    const CommandPacket& next = commandPacket[updateStartIndex];
    if (isChainAttackHeld && (isChainHit(next) || next.command == Command::commandAddActiveBuff)) return;
    runNext();
  }
}

int ICommandManager::comingChainDamage(const GameObject& attacker, int frameCount) const {
  int sum = 0;
  for (const CommandPacket& packet : std::span(commandPacket).subspan(updateStartIndex)) {
    if (packet.frameCount > frameCount + chainAttackFrames) break;
    if (isChainHit(packet) && packet.parameter.front() == CommandName::of(attacker))
      sum = int(std::clamp<long>(long(sum) + packet.as<HitEvent>().damage, 0, INT_MAX));
  }
  return sum;
}

void ICommandManager::takeCue(const GameObject& go, Command::Type command) {
  const int now = CommandManager::Instance()->getNowFrameCount();
  for (std::size_t i = updateStartIndex; i < commandPacket.size(); ++i) {
    const CommandPacket& packet = commandPacket[i];
    // What is logged during the set-up stands behind the opening, which must not begin for it.
    if (packet.frameCount > now || isOfSetUp(packet) || (isChainAttackHeld && isChainHit(packet))) return;
    if (packet.command == command && packet.target == CommandName::of(go)) {
      while (updateStartIndex <= i) runNext();
      return;
    }
    if (running_ > 0) return;  // what a handler sent follows it directly
  }
}

void ICommandManager::runNext() {
  const CommandPacket& packet = commandPacket[updateStartIndex++];
  const Ref<CommandManager> bus = CommandManager::Instance();
  const CommandType& type = *CommandType::of(packet.command);
  if (type.handler.isOfTarget && !bus->hasTarget(packet.target)) return refuse(packet, "nobody has that id");

  const int depth = isOfSetUp(packet) ? 0 : 1;  // what the opening sends stands behind the lines of the set-up
  running_ += depth;
  guarded("a command of the battle log",
          [&] { bus->doSend(bus->getTarget(packet.target), packet.command, *type.read(packet)); });
  running_ -= depth;
}

CommandLogManager::CommandLogManager(std::string_view log) {
  for (const std::string_view line : HelperCommand::linesOf(log)) accept(line);
  dropLinesOutOfTime();
}

// A frame far ahead would hold up all lines behind it. It is told by the next two, which agree with those before it.
void CommandLogManager::dropLinesOutOfTime() {
  std::vector<CommandPacket> all = std::exchange(commandPacket, {});
  for (std::size_t i = 0; i < all.size(); ++i) {
    const int before = commandPacket.empty() ? 0 : commandPacket.back().frameCount;
    const int frame = all[i].frameCount;
    const auto isEarlier = [&](std::size_t next) {
      return all[next].frameCount >= before && all[next].frameCount < frame;
    };
    const bool isAhead = i + 1 < all.size() && isEarlier(i + 1) && (i + 2 == all.size() || isEarlier(i + 2));
    if (frame < before || isAhead)
      refuse(all[i], "it is out of time");
    else
      commandPacket.push_back(std::move(all[i]));
  }
}

void CommandNetworkManager::addPacket(std::string_view message) {
  if (mode != CLIENT) return;
  const std::size_t before = commandPacket.size();
  accept(lineOf(message));
  if (commandPacket.size() == before || !isOfSetUp(commandPacket.back())) return;
  // As in a battle log, the set-up stands before the lines that were sent meanwhile.
  const auto waiting = commandPacket.begin() + std::ptrdiff_t(updateStartIndex), last = commandPacket.end() - 1;
  std::rotate(std::find_if_not(waiting, last, isOfSetUp), last, commandPacket.end());
}

void CommandNetworkManager::changeHost() {
  mode = HOST;
  commandPacket.push_back({Command::GAME_PLAY, 0, "pc", Command::commandChangeHost, {}});
}
