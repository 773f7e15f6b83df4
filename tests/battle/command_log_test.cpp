#include "battle/commands/battle_commands.h"
#include "battle/commands/buff_commands.h"
#include "battle/commands/command_manager.h"
#include "battle/commands/command_name.h"
#include "battle/commands/helper_command.h"
#include "battle/commands/life_commands.h"
#include "battle/commands/movement_commands.h"
#include "battle/commands/skill_commands.h"
#include "battle/loading/factory_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "data/player/ui_data_manager.h"
#include "engine/scene/world.h"
#include "game_test.h"

using namespace engine;

namespace {

// Two units outside any battle, where the clock stands at frame 0. Their numbers of kills show which commands have run.
class CommandLogTest : public GameTest {
 protected:
  CommandLogTest() { FactoryManager::SetFactorMananger(nullptr); }

  void begin(CommandManager::Mode mode) {
    bus->initCommand();
    bus->setCommandType(mode);
    for (GameObject* unit : {&first, &second}) {
      *unit = create("unit");
      (*unit)->setActive(false);
      (*unit)->add<StageUnitStatus>();
      bus->addTarget(*unit, {.unit = 1001, .rank = 2, .tech = 3});
    }
  }
  void replay(const std::string& recorded) {
    battleLog() = recorded;
    begin(CommandManager::REPLAY);
  }
  static std::string& battleLog() { return UIDataManager::Instance()->battleLog; }
  static void sendKills(const GameObject& unit, int count) {
    Command::send(unit, commands::Stat{.which = StageUnitStatus::KILL_COUNT, .amount = count});
  }
  static int kills(const GameObject& unit) { return unit->get<StageUnitStatus>()->dmgStat->killCount; }

  const Ref<CommandManager> bus = CommandManager::Instance();
  GameObject first, second;
};

TEST_F(CommandLogTest, LogLineFormatOfValues) {
  begin(CommandManager::PLAY);
  const auto line = [this](Command::Type type, const CommandParameters& p) {
    return HelperCommand::buildLog(Command::GAME_PLAY, second, type, p);
  };
  EXPECT_EQ(line(Command::commandFadeoutMob, {}), "0,0,1,9:");
  EXPECT_EQ(
      line(Command::commandMoveTarget,
           commands::Walk{.speed = 12.3456f, .to = {-0.567f, 0.999f, -1.005f}, .from = {3, -0.001f, 0.29999998f}}),
      "0,0,1,5&12.34,-0.56,0.99,-1,3,0,0.3:");
  EXPECT_EQ(line(Command::commandAddActiveBuff, commands::ActiveBuff{.id = 7000, .isLoop = true}),
            "0,0,1,15&null,7000,True,False,False:");
  // In single precision 1.05 times 100 is a hair less than 105.
  EXPECT_EQ(
      line(Command::commandChangeHero, commands::HeroChange{.hero = first, .isIn = true, .place = {1.0625f, 1.05f, 2}}),
      "0,0,1,12&0,1,1.06,1.04,2:");
  EXPECT_EQ(line(Command::commandLeagueInfo, commands::DuelNames{.blue = "a:b&c", .red = "d,e"}),
            "0,0,1,28&a_b_c,d_e:");
  // Some commands write a missing unit as a number.
  EXPECT_EQ(line(Command::commandPlaySkill3, commands::Cast()), "0,0,1,3&0,0,0,0:");
  EXPECT_EQ(line(Command::commandPlayChainAttack, commands::ChainAttack{.first = {second}, .form = 1}),
            "0,0,1,30&1,0,0,0,-1,0,0,0,-1,0,0,0,-1,0,0,0,0,1,False:");
  EXPECT_EQ(line(Command::commandBlueInfo, {"1,2,3"}), "0,0,1,25&1,2,3:");
}

TEST_F(CommandLogTest, ParametersFindUnitsById) {
  begin(CommandManager::PLAY);
  const CommandParameters p{second, "1", "null", "-1", "007"};
  EXPECT_EQ(p.asText(0), "1");
  EXPECT_EQ(p.asUnit(1), second);
  EXPECT_FALSE(p.asUnit(2) || p.asUnit(3) || p.asUnit(5));
  EXPECT_EQ(p.asText(4), "007");
  destroy(second);
  EXPECT_FALSE(p.asUnit(0) || p.asUnit(1));
}

TEST_F(CommandLogTest, BattleLogBeginsWithTeamsAndEndsOnClose) {
  begin(CommandManager::RECODING);
  sendKills(second, 2);
  Command::send(Command::HERO_INFO, first, Command::commandCRC, {"123"});
  Command::close();
  EXPECT_EQ(battleLog(), "-2,0,0,40&123:0,0,0,39&1001,2,3,0:0,0,1,39&1001,2,3,0:0,0,1,6&11,2:");

  Command::resetGamePlay();  // the next round of a defence
  sendKills(second, 3);
  bus->close();
  sendKills(second, 4);
  EXPECT_EQ(battleLog(), "-2,0,0,40&123:0,0,1,6&11,3:");
  EXPECT_EQ(kills(second), 5);
  EXPECT_EQ(bus->commandMode, CommandManager::CLIENT);
}

TEST_F(CommandLogTest, ReplayRunsRecordedCommandsInsteadOfSent) {
  replay("0,0,0,6&11,1:rubbish:0,0,1,6&11,2:0,0,0,6&11,4:0,1,1,6&11,8:");
  sendKills(second, 100);
  EXPECT_EQ(std::pair(kills(first), kills(second)), std::pair(0, 0));
  bus->startBattleLog();
  EXPECT_EQ(std::pair(kills(first), kills(second)), std::pair(5, 2));
}

TEST_F(CommandLogTest, ClientBecomesHostAfterAllHostCommands) {
  begin(CommandManager::CLIENT);
  EXPECT_FALSE(bus->isLog());
  bus->addPacket("0,0,0,6&11,1:");
  bus->changeModehost();
  sendKills(first, 100);
  EXPECT_FALSE(bus->isHostReady());
  EXPECT_EQ(kills(first), 0);
}

}  // namespace
