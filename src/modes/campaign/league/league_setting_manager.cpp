#include "modes/campaign/league/league_setting_manager.h"

#include "app/game_master.h"
#include "battle/commands/battle_commands.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/current_battle.h"
#include "data/player/user_data.h"
#include "engine/scene/world.h"
#include "modes/campaign/league/league_play_controller.h"
#include "rules/league.h"

using namespace engine;

namespace {

constexpr int middleRow = 4, middleColumn = 2;
constexpr float columnSpacing = 2;

// The three lowest grades share an arena; each has its own emblem.
constexpr std::array<std::string_view, 3> gradeObjects{"hero_league_grade_e", "hero_league_grade_d",
                                                       "hero_league_grade_c"};

void showGrade(int grade) {
  if (grade >= int(gradeObjects.size())) return;
  for (std::size_t i = 0; i < gradeObjects.size(); ++i)
    if (const GameObject emblem = findPath(gradeObjects[i])) emblem->setActive(int(i) == grade);
}

bool isRecording() { return CommandManager::Instance()->commandMode == CommandManager::RECODING; }

}  // namespace

void LeagueSettingManager::Init(const Ref<MapSettingManager>& setUp) {
  manager = setUp;
  battle::hub()->setArenaSize({league::arenaHalfX, league::arenaHalfZ});
}

Sequence LeagueSettingManager::Loading() {
  if (isRecording())
    tellAnalytics(FirebaseAnalytics::Category::League,
                  LineupManager::Instance()->GetLineup(LineupManager::LEAGUE, true));
  showGrade(GameMaster::Instance()->enemyLeagueGrade);
  sendDuel(LineupManager::LEAGUE, LineupManager::ENEMY::LEAGUE);
  co_await nextFrame();
}

// Sends both players' names and teams. A replay takes them from the battle log, and drops what is sent here.
void LeagueSettingManager::sendDuel(LineupManager::KIND kind, LineupManager::ENEMY enemy) const {
  const LineupManager& lineups = *LineupManager::Instance();
  std::string blueName, redName;
  LineupManager::Heroes blue, red;
  if (isRecording()) {
    blueName = UserData::Instance()->Nickname;
    redName = lineups.GetEnemyNickname(enemy);
    blue = lineups.GetLineup(kind, true);
    red = lineups.GetCompletedEnemyLineup(enemy);
  }
  Command::send(Command::HERO_INFO, manager->object(), Command::commandLeagueInfo,
                commands::DuelNames{.blue = blueName, .red = redName});
  sendTeams(blue, red);
}

void LeagueSettingManager::AddPlayController(const GameObject& parent) { parent->add<LeaguePlayController>(); }

// The opponent's grid is the player's, rotated by 180 degrees about the centre.
Vec3 LeagueSettingManager::GetHeroPosition(int gridId, bool isBlue, bool) const {
  const Vec3 cell(rowSpacing() * float(middleRow - gridId / gridColumns), 0,
                  columnSpacing * float(gridId % gridColumns - middleColumn));
  return isBlue ? cell : -cell;
}
