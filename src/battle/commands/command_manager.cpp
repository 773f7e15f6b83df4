#include "battle/commands/command_manager.h"

#include "app/game_master.h"
#include "battle/commands/battle_commands.h"
#include "battle/commands/command_name.h"
#include "battle/commands/command_readers.h"
#include "battle/commands/command_sinks.h"
#include "battle/commands/command_types.h"
#include "battle/fx/game_time_manager.h"
#include "battle/loading/factory_manager.h"
#include "core/base/mathfx.h"
#include "engine/scene/scene_object.h"
#include "net/login/ui_data_manager.h"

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

  // A replay that was left early has not been closed.
  startFlag = isOpeningDue_ = false;
  battleLog_.stop();
  manager = nullptr;
  moments_.clear();
  switch (mode) {
    case RECODING: return Command::setCommand(std::make_shared<CommandLocalLog>());
    case REPLAY:
      manager = std::make_shared<CommandLogManager>(UIDataManager::Instance()->battleLog);
      moments_ = HelperCommand::momentsOf(UIDataManager::Instance()->battleLog);
      Command::setCommand(std::make_shared<CommandClient>(manager));
      return startLog();
    case HOST:
      manager = std::make_shared<CommandNetworkManager>(CommandNetworkManager::HOST);
      return Command::setCommand(std::make_shared<CommandHost>());
    case CLIENT:
      manager = std::make_shared<CommandNetworkManager>(CommandNetworkManager::CLIENT);
      Command::setCommand(std::make_shared<CommandClient>(manager));
      for (const std::string& line : std::exchange(earlyLines_, {})) relay()->addPacket(line);
      return startLog();
    default: return Command::setCommand(std::make_shared<CommandLocal>());
  }
}

void CommandManager::close() {
  startFlag = false;
  Command::close();
  if (commandMode == RECODING) HelperCommand::appendMoments(UIDataManager::Instance()->battleLog, moments_);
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

void CommandManager::doSend(const GameObject& go, Command::Type command, const CommandParameters& p) {
  const CommandType* type = CommandType::of(command);
  if (type && type->handler.run) type->handler.run(go, p);
}

void CommandManager::startLog() {
  startFlag = true;
  if (const auto reader = manager) reader->updateCommand(Command::HERO_INFO);
}

void CommandManager::startDirectionLog() {
  isOpeningDue_ = true;
  if (const auto reader = manager; reader && startFlag) reader->updateCommand(Command::START_DIRECTION);
}

void CommandManager::startBattleLog() {
  if (startFlag && !battleLog_.running()) battleLog_ = start(UpdateBattleCommand());
}

Sequence CommandManager::UpdateBattleCommand() {
  while (startFlag) {
    runDueCommands();
    co_await nextPhysicsStep();
  }
}

void CommandManager::runDueCommands() {
  // A command may close the bus; its reader stays until it is through.
  if (const auto reader = manager; reader && startFlag) reader->updateCommand(getNowFrameCount());
}

int CommandManager::getNowFrameCount() const {
  const Ref<FactoryManager> battle = FactoryManager::Instance();
  if (!battle || !battle->ResourceManager || !battle->ResourceManager->gameTimeManager) return 0;
  return truncated(battle->ResourceManager->gameTimeManager->GetTime() * COMMAND_FRAMERATE);
}

void CommandManager::noteMoment() {
  if (commandMode == RECODING) moments_.push_back(getNowFrameCount());
}

std::optional<int> CommandManager::recordedMoment(int number) const {
  if (commandMode != REPLAY || number >= std::ssize(moments_)) return std::nullopt;
  return moments_[std::size_t(number)];
}

void CommandManager::holdChainAttack(bool isHeld) {
  if (manager) manager->isChainAttackHeld = isHeld;
}

std::optional<int> CommandManager::recordedChainDamage(const GameObject& attacker) const {
  if (commandMode != REPLAY || !manager) return std::nullopt;
  return manager->comingChainDamage(attacker, getNowFrameCount());
}

CommandNetworkManager* CommandManager::relay() const { return dynamic_cast<CommandNetworkManager*>(manager.get()); }
bool CommandManager::isHostReady() const { return relay() && relay()->isHostReady(); }
bool CommandManager::isLog() const { return relay() && relay()->isLog(); }

// The host loads at its own pace: its teams may come before this battle is there, its opening long after.
void CommandManager::addPacket(std::string_view battle_log) {
  if (!relay()) return keepEarlyLine(battle_log);
  relay()->addPacket(battle_log);
  if (!startFlag) return;
  startLog();
  if (isOpeningDue_) startDirectionLog();
}

// A host's battle begins with the blue team.
void CommandManager::keepEarlyLine(std::string_view line) {
  constexpr std::size_t mostLines = 1000;
  if (GameMaster::Instance()->Mode != CLIENT) return;
  const std::optional<CommandPacket> packet = HelperCommand::buildCommandPacket(CommandNetworkManager::lineOf(line));
  if (packet && packet->command == Command::commandBlueInfo)
    earlyLines_.assign(1, std::string(line));
  else if (!earlyLines_.empty() && earlyLines_.size() < mostLines)
    earlyLines_.emplace_back(line);
}

void CommandManager::changeModehost() {
  if (!relay()) return;
  Command::setCommand(std::make_shared<CommandHost>());
  relay()->changeHost();
}
