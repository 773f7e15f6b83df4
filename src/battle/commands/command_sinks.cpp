#include "battle/commands/command_sinks.h"

#include "battle/commands/battle_log_message.h"
#include "battle/commands/command_manager.h"
#include "battle/commands/helper_command.h"
#include "data/player/ui_data_manager.h"

using namespace engine;

namespace {
const ReceivedMessages<Net::WebSocket::BattleLog> received;
}

void Net::WebSocket::BattleLog::Succeeded() { CommandManager::Instance()->addPacket(battle_log); }

void CommandLocal::send(Command::KIND, const GameObject& go, Command::Type command, const CommandParameters& p) {
  CommandManager::Instance()->doSend(go, command, p);
}

void CommandLocalLog::send(Command::KIND kind, const GameObject& go, Command::Type command,
                           const CommandParameters& p) {
  std::string& part = kind == Command::HERO_INFO         ? hero_info_sb
                      : kind == Command::START_DIRECTION ? start_direction_sb
                                                         : game_play_sb;
  part += HelperCommand::buildLog(kind, go, command, p);
  CommandManager::Instance()->doSend(go, command, p);
}

void CommandLocalLog::close() {
  UIDataManager::Instance()->battleLog = hero_info_sb + start_direction_sb + game_play_sb;
}

// Sends the line first, because the other players must get it before the commands that its handler sends.
void CommandHost::send(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p) {
  const Ref<CommandManager> bus = CommandManager::Instance();
  if (!bus->isHostReady()) return;
  Net::WebSocket::BattleLog::REQ(HelperCommand::buildLog(kind, go, command, p));
  bus->doSend(go, command, p);
}
