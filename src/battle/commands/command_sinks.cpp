#include "battle/commands/command_sinks.h"

#include "battle/commands/command_manager.h"
#include "battle/commands/command_readers.h"
#include "battle/commands/helper_command.h"
#include "net/login/ui_data_manager.h"
#include "net/requests/chat_messages.h"

using namespace engine;

void CommandLocal::send(Command::KIND, const GameObject& go, Command::Type command, const CommandParameters& p) {
  CommandManager::Instance()->doSend(go, command, p);
}

void CommandLocalLog::send(Command::KIND kind, const GameObject& go, Command::Type command,
                           const CommandParameters& p) {
  switch (kind) {
    case Command::HERO_INFO: HelperCommand::appendLog(hero_info_sb, kind, go, command, p); break;
    case Command::START_DIRECTION: HelperCommand::appendLog(start_direction_sb, kind, go, command, p); break;
    case Command::GAME_PLAY: HelperCommand::appendLog(game_play_sb, kind, go, command, p); break;
  }
  CommandManager::Instance()->doSend(go, command, p);
}

void CommandLocalLog::close() {
  UIDataManager::Instance()->battleLog = hero_info_sb + start_direction_sb + game_play_sb;
}

void CommandClient::send(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters&) {
  if (reader_ && kind == Command::GAME_PLAY) reader_->takeCue(go, command);
}

// The line leaves first: the others must have it before those that its handler sends.
void CommandHost::send(Command::KIND kind, const GameObject& go, Command::Type command, const CommandParameters& p) {
  const Ref<CommandManager> bus = CommandManager::Instance();
  if (!bus->isHostReady()) return;
  Net::WebSocket::BattleLog::REQ(HelperCommand::buildLog(kind, go, command, p));
  bus->doSend(go, command, p);
}
