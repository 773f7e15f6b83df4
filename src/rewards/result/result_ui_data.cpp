#include "rewards/result/result_ui_data.h"

#include <algorithm>

#include "app/game_master.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/plain_text.h"
#include "core/ui/ui_define.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/defence/defence_manager.h"

using engine::format;

namespace {

constexpr int lastPlaceTold = 999;
constexpr std::size_t leagueTop = 5;  // places

int placeInRun(LineupManager::KIND kind) {
  const GameMaster& master = *GameMaster::Instance();
  return master.GetLastRetryCount(kind) - master.GetRetryCount(kind) + 1;
}

std::string against(LineupManager::ENEMY enemy) {
  return "VS " + plainText(LineupManager::Instance()->GetEnemyNickname(enemy));
}

std::string getRankingText(int ranking) {
  return ranking > lastPlaceTold ? format("{0}+", lastPlaceTold) : std::to_string(ranking);
}

std::string pointsAlone(int points) { return format(Lang::MSG("BATTLE_RESULT_POINT"), UIDefine::POINT_WITH_K(points)); }

std::string pointsAndPlace(const char* key, int points, int ranking) {
  return format(Lang::MSG(key), UIDefine::POINT_WITH_K(points), getRankingText(ranking));
}

std::string pointsAt(const std::vector<TopRanking>& list, int ranking) {
  return ranking >= 1 && ranking <= std::ssize(list) ? pointsAlone(list[std::size_t(ranking - 1)].s) : "";
}

}  // namespace

// ---- Mode

void ResultUIData::initStage() {
  const TableRow<StageDataScript> stage = GameMaster::Instance()->GetSelectedStageData();
  mark(GameMaster::STAGE, placeInRun(LineupManager::WORLD), "WORLD", stage ? stage->Name : "");
}

void ResultUIData::initLeague() {
  mark(GameMaster::LEAGUE, placeInRun(LineupManager::LEAGUE), "LEAGUE", against(LineupManager::ENEMY::LEAGUE));
}

void ResultUIData::initSummon(int beforeHp) {
  mark(GameMaster::WARISLAND_SUMMON, placeInRun(LineupManager::SUMMON), "SUMMON", summonedBoss(float(beforeHp)));
}

std::string ResultUIData::summonedBoss(float hp) {
  const UserRecord& record = *UserRecord::Instance();
  const TableRow<StageUnitScript> boss = StageUnitScript::GET(record.SummonID);
  const float fullHp = boss ? boss->GetSuperMonsterHP(record.SummonRank) : 0;
  return fullHp > 0 ? format("VS {0} {1:0}%", boss->name, hp / fullHp * 100) : "";
}

void ResultUIData::initDefence() {
  mark(GameMaster::WARISLAND_DEFENCE, placeInRun(LineupManager::DEFENCE), "DEFENCE",
       format(Lang::MSG("DEFENCE_LAST_ROUND"), DefenceManager::Instance()->round));
}

void ResultUIData::initFriendly() {
  mark(GameMaster::FRIENDLY, placeInRun(LineupManager::FRIENDLY), "FRIENDLY", against(LineupManager::ENEMY::FRIENDLY));
}

void ResultUIData::initConquest() {
  const TableRow<ConquestScript> stage = ConquestScript::GET(ConquestGameManager::Instance()->SelectStageId);
  mark(GameMaster::CONQUEST, 0, "CONQUEST", stage ? stage->name : "");
}

void ResultUIData::mark(GameMaster::SceneType scene, int ordinal, const char* modeKey, const std::string& subject) {
  kind = scene;
  repeatCount = ordinal;
  title = format("{0} [{1}] {2}", format(Lang::MSG("REPEAT_BATTLE_COUNT"), ordinal), Lang::MSG(modeKey), subject);
}

// ---- Points and places

void ResultUIData::AddPoint(int points, int ranking) {
  point = points;
  point_ranking = ranking;
}

void ResultUIData::AddMyTopPoint(int points, int ranking) {
  my_top_point = points;
  my_top_ranking = ranking;
}

void ResultUIData::AddLeague(int winPoint, int myWinPoint, int ranking) {
  win_point = winPoint;
  my_win_point = myWinPoint;
  league_ranking = ranking;
}

void ResultUIData::AddLeagueWinPoint(int beforePoint, int afterPoint) {
  league_before_grade = UserRecord::LEAGUE_GRADE(beforePoint);
  league_grade = UserRecord::LEAGUE_GRADE(afterPoint);
  isGradeUp = beforePoint < afterPoint && league_before_grade != league_grade;
}

void ResultUIData::AddLeagueTopRankingList(const LeagueEnd::LeagueRank& list) {
  top_league_ranking_list.clear();
  for (std::size_t i = 0; i < std::min({list.nickname.size(), list.wp.size(), leagueTop}); ++i)
    top_league_ranking_list.push_back({.nickname = list.nickname[i], .s = list.wp[i]});
}

bool ResultUIData::isRanked() const {
  return kind == GameMaster::STAGE ? GameMaster::Instance()->IsChallenge : kind != GameMaster::FRIENDLY;
}

// ---- Texts

std::string ResultUIData::GetGoldString() const { return written(gold); }
std::string ResultUIData::GetBallString() const { return "x " + written(ball); }

std::string ResultUIData::GetPointString() const {
  return isRanked() ? pointsAndPlace("BATTLE_RESULT_POINT_RANK", point, point_ranking) : pointsAlone(point);
}

std::string ResultUIData::GetWinPointString() const {
  return format(Lang::MSG("BATTLE_RESULT_POINT_RANK"), win_point, getRankingText(league_ranking));
}

std::string ResultUIData::GetMyRankingString() const {
  return pointsAndPlace("BATTLE_RESULT_MY_RANKING", my_top_point, my_top_ranking);
}

std::string ResultUIData::GetMyLeagueRankingString() const {
  return pointsAndPlace("BATTLE_RESULT_MY_LEAGUE_RANKING", my_win_point, league_ranking);
}

std::string ResultUIData::GetTopRankingPointString(int ranking) const {
  return pointsAt(top_point_ranking_list, ranking);
}

std::string ResultUIData::GetLeagueTopRankingString(int ranking) const {
  return pointsAt(top_league_ranking_list, ranking);
}
