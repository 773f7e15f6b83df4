#include "battle/commands/command_manager.h"

#include "app/game_master.h"
#include "battle/commands/battle_commands.h"
#include "battle/commands/command_name.h"
#include "battle/commands/command_readers.h"
#include "battle/commands/command_sinks.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "core/base/mathfx.h"
#include "data/player/ui_data_manager.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(CommandManager)

void CommandManager::init() {
  initCommand();
  setCommandType(GameMaster::Instance()->Mode);
}

void CommandManager::initCommand() {
  targets.clear();
  targetCount = 0;
  Mathfx::setSeed(GameMaster::Instance()->Seed);
}

void CommandManager::setCommandType(Mode mode) {
  commandMode = mode;
  if (mode == PLAYCLIENT) return;

  startFlag = false;  // still set if a replay was left early
  manager = nullptr;
  switch (mode) {
    case RECODING: return Command::setCommand(std::make_shared<CommandLocalLog>());
    case REPLAY:
      manager = std::make_shared<CommandLogManager>(UIDataManager::Instance()->battleLog);
      Command::setCommand(std::make_shared<CommandClient>());
      return startLog();
    case HOST:
      manager = std::make_shared<CommandNetworkManager>(CommandNetworkManager::HOST);
      return Command::setCommand(std::make_shared<CommandHost>());
    case CLIENT:
      manager = std::make_shared<CommandNetworkManager>(CommandNetworkManager::CLIENT);
      return Command::setCommand(std::make_shared<CommandClient>());
    default: return Command::setCommand(std::make_shared<CommandLocal>());
  }
}

void CommandManager::close() {
  startFlag = false;
  Command::close();
  manager = nullptr;
  Command::setCommand(std::make_shared<CommandClient>());
  commandMode = CLIENT;
}

void CommandManager::onDestroyed() { Command::setCommand(nullptr); }

void CommandManager::addTargetName(const GameObject& go, std::string_view name) {
  go->getOrAdd<CommandName>()->id = name;
  targets.insert_or_assign(std::string(name), go);
}

void CommandManager::addTarget(const GameObject& go, const commands::Introduction& unit) {
  addTargetName(go, std::to_string(targetCount++));
  Command::send(go, unit);
}

GameObject CommandManager::getTarget(std::string_view name) const {
  const auto found = targets.find(name);
  return found == targets.end() ? nullptr : found->second;
}

// The copy `reader` keeps the reader alive, because a command may close the bus.
void CommandManager::startLog() {
  startFlag = true;
  if (const auto reader = manager) reader->updateCommand(Command::HERO_INFO);
}

void CommandManager::startDirectionLog() {
  if (const auto reader = manager; reader && startFlag) reader->updateCommand(Command::START_DIRECTION);
}

void CommandManager::startBattleLog() {
  if (startFlag) start(UpdateBattleCommand());
}

Sequence CommandManager::UpdateBattleCommand() {
  while (startFlag) {
    if (const auto reader = manager) reader->updateCommand(getNowFrameCount());
    co_await nextPhysicsStep();
  }
}

int CommandManager::getNowFrameCount() const {
  const Ref<GameTimeManager> clock = battle::hub() ? battle::hub()->gameTimeManager : nullptr;
  return !clock ? 0 : truncated(clock->GetTime() * COMMAND_FRAMERATE);
}

CommandNetworkManager* CommandManager::relay() const { return dynamic_cast<CommandNetworkManager*>(manager.get()); }
bool CommandManager::isHostReady() const { return relay() && relay()->isHostReady(); }
bool CommandManager::isLog() const { return relay() && relay()->isLog(); }

void CommandManager::addPacket(std::string_view battle_log) {
  if (relay()) relay()->addPacket(battle_log);
}

void CommandManager::changeModehost() {
  if (!relay()) return;
  Command::setCommand(std::make_shared<CommandHost>());
  relay()->changeHost();
}
