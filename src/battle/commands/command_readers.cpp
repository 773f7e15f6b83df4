#include "battle/commands/command_readers.h"

#include "battle/commands/command_manager.h"

void ICommandManager::accept(std::string_view line) {
  if (std::optional<CommandPacket> packet = HelperCommand::buildCommandPacket(line))
    commandPacket.push_back(std::move(*packet));
}

void ICommandManager::updateCommand(Command::KIND kind) {
  while (updateStartIndex < commandPacket.size() && commandPacket[updateStartIndex].kind == kind) runNext();
}

void ICommandManager::updateCommand(int frameCount) {
  while (updateStartIndex < commandPacket.size() && commandPacket[updateStartIndex].frameCount <= frameCount) runNext();
}

void ICommandManager::runNext() {
  const CommandPacket packet = commandPacket[updateStartIndex++];
  const engine::Ref<CommandManager> bus = CommandManager::Instance();
  bus->doSend(bus->getTarget(packet.target), packet.command, packet.values());
}

CommandLogManager::CommandLogManager(std::string_view log) {
  for (const std::string_view line : HelperCommand::linesOf(log)) accept(line);
}

void CommandNetworkManager::addPacket(std::string_view message) {
  if (mode == CLIENT) accept(message.substr(0, message.find_first_of(":>")));
}

void CommandNetworkManager::changeHost() {
  mode = HOST;
  commandPacket.push_back({Command::GAME_PLAY, 0, "pc", Command::commandChangeHost, {}});
}
