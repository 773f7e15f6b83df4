// The bus on which everything travels that a recorded battle must repeat. It knows the battle's objects by their ids,
// hands each command to its handler, and in a replay runs the battle log.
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

  Mode commandMode = PLAY;  // CLIENT from `close` on

  // Once a battle, before anything is placed: in the scene master's mode. A replay's teams arrive inside this call.
  void init();
  void initCommand();
  void setCommandType(Mode mode);
  // The outcome is settled: the battle log is handed on, and commands are dropped until the next battle.
  void close();

  void addTargetName(const GameObject& go, std::string_view name);
  // Gives a unit the next number and logs it.
  void addTarget(const GameObject& go, const commands::Introduction& unit);
  GameObject getTarget(std::string_view name) const;
  bool hasTarget(std::string_view name) const { return targets.contains(name); }  // though it may be gone by now

  void doSend(const GameObject& go, Command::Type command, const CommandParameters& p);

  // A replay runs what the battle log holds of the teams, of the opening and of the fight.
  void startLog();
  void startDirectionLog();
  void startBattleLog();
  int getNowFrameCount() const;

  // The live relay between players.
  bool isHostReady() const;
  bool isLog() const;
  void addPacket(std::string_view battle_log);
  void changeModehost();

  void onDestroyed() override;

 private:
  engine::Sequence UpdateBattleCommand();
  CommandNetworkManager* relay() const;  // none in the other modes

  std::map<std::string, GameObject, std::less<>> targets;
  int targetCount = 0;
  std::shared_ptr<ICommandManager> manager;  // reads the battle log of a replay or a relay
  bool startFlag = false;
};
