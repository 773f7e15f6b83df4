// Command bus. All changes that a replay of the battle must repeat go through it. It finds the battle's objects by
// their ids, passes each command to its handler, and in a replay runs the commands of the battle log.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/commands/command.h"
#include "battle/commands/command_mode.h"
#include "core/base/game_object.h"
#include "core/base/singleton.h"

class CommandNetworkManager;
namespace commands {
struct Introduction;
}
class ICommandManager;

class CommandManager : public Singleton<CommandManager>, public CommandModes {
  COMPONENT(CommandManager, Singleton<CommandManager>)

  static constexpr int COMMAND_FRAMERATE = 100;  // the battle log's frames in a second of the battle clock

  Mode commandMode = PLAY;  // CLIENT after `close`

  // Call this once per battle, before anything is placed. The mode is GameMaster's. In a replay, this call already sets
  // the teams.
  void init();
  void initCommand();
  void setCommandType(Mode mode);
  // Call this when the outcome is settled: stores the battle log, and drops commands until the next battle.
  void close();

  void addTargetName(const GameObject& go, std::string_view name);
  // Registers a unit under the next number, and sends its Introduction.
  void addTarget(const GameObject& go, const commands::Introduction& unit);
  GameObject getTarget(std::string_view name) const;
  // Also true if the object is gone by now.
  bool hasTarget(std::string_view name) const { return targets.contains(name); }

  void doSend(const GameObject& go, Command::Type command, const CommandParameters& p);

  // In a replay, these run the battle log's commands for the teams, the opening and the fight.
  void startLog();
  void startDirectionLog();
  void startBattleLog();
  int getNowFrameCount() const;

  // For a battle that players share live: the host's client sends its commands to the others.
  bool isHostReady() const;
  bool isLog() const;
  void addPacket(std::string_view battle_log);
  void changeModehost();

  void onDestroyed() override;

 private:
  engine::Sequence UpdateBattleCommand();
  CommandNetworkManager* relay() const;  // nullptr if the battle isn't shared live

  std::map<std::string, GameObject, std::less<>> targets;
  int targetCount = 0;
  std::shared_ptr<ICommandManager> manager;  // reads the commands of a replay or of a battle shared live
  bool startFlag = false;
};
