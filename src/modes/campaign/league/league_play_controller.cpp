#include "modes/campaign/league/league_play_controller.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/battle_result.h"
#include "battle/flow/current_battle.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_unit_controller.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "modes/campaign/league/league_hero_manager.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"
#include "rules/league.h"

using namespace engine;
using namespace battle;

REGISTER(LeaguePlayController)

namespace {

constexpr float leastRankPoint = 0.1f;
constexpr float levelsForAPoint = 100;

// The player's totals before the battle, because the reply has only the new ones.
struct Before {
  int points = UserRecord::Instance()->LeagueWP;
  int exp = UserData::Instance()->Exp;
  int boxes = UserRecord::Instance()->LeagueBox;
};

SharedRef<ResultUIData> unpaidResult(const Before& before, bool isWin) {
  const auto result = std::make_shared<ResultUIData>();
  result->initLeague();
  result->isWin = isWin;
  result->AddLeague(0, before.points, UserRecord::Instance()->LeagueRank);
  result->AddLeagueWinPoint(before.points, before.points);
  return result;
}

SharedRef<ResultUIData> leagueResult(const LeagueEnd& reply, const Before& before, bool isWin) {
  const SharedRef<ResultUIData> result = unpaidResult(before, isWin);
  addBattleRewards(*result, reply, reply.user_exp - before.exp);
  result->AddItem(reply.r_item_id);
  result->AddLeague(reply.l_wp - before.points, reply.l_wp, reply.l_rank);
  result->AddBoxPoint(reply.l_box - before.boxes);
  result->AddLeagueWinPoint(before.points, reply.l_wp);
  result->AddLeagueTopRankingList(reply.rank_list);
  return result;
}

}  // namespace

void LeaguePlayController::init() {
  ArenaPlayController::init();
  isWaveType = false;
  heroManager = hmanager->object().get<LeagueHeroManager>();
  isReplay = CommandManager::Instance()->commandMode == CommandManager::REPLAY;
}

void LeaguePlayController::open(bool isBlending) {
  start(camera()->playBlendingBattleCameraAnimation(isBlending));
  hmanager->playHeroScene();
}

void LeaguePlayController::StartPlay(float delay) { after(delay, &LeaguePlayController::startFight); }

void LeaguePlayController::startFight() {
  StageAIHandler::startAllAINextEvent();
  isStart = true;
}

void LeaguePlayController::StartHeroAI() {
  Units blue, red;
  hub()->unitController->GetBlueTeam(true, blue);
  hub()->unitController->GetRedTeam(true, red);
  for (const Units& side : {blue, red})
    for (const GameObject& unit : side) unit->get<StageAIHandler>()->startAI();
}

Vec2 LeaguePlayController::halfSize() const { return {league::arenaHalfX, league::arenaHalfZ}; }

bool LeaguePlayController::IsInSectionRange(Vec3 pos) const {
  return std::abs(pos.x - mapCenter.x) <= halfSize().x && std::abs(pos.z - mapCenter.z) <= halfSize().y;
}

// If both sides fall at once, the player has lost.
void LeaguePlayController::CheckGameEnd(bool immediatelyDefeat, bool) {
  if (isOver) return;
  if (immediatelyDefeat || heroManager->CheckBlueDefeat())
    sendOutcome(Defeat);
  else if (heroManager->CheckRedDefeat())
    sendOutcome(Win);
}

void LeaguePlayController::SetResult(bool isWin) {
  if (isReplay) return;
  LeagueEnd::Request([screen = hub()->ResultUIManager, before = Before(), isWin](const LeagueEnd& reply) {
    if (!reply.IsSucceed()) return showUnpaidResult(screen, unpaidResult(before, isWin));
    if (reply.user_exp > before.exp) UserRecord::Instance()->UpdateExp(0, 0, 1, 0, 0, 0);
    if (!screen) return;  // the next battle has begun, and its opponent mustn't be cleared
    showResult(screen, leagueResult(reply, before, isWin));
    LineupManager::Instance()->ClearEnemy(LineupManager::ENEMY::LEAGUE);
  });
}

float LeaguePlayController::getRankPoint() const {
  const float lead = getAvgRT(heroManager->redHeros) - getAvgRT(heroManager->blueHeros);
  return std::max(leastRankPoint, lead / levelsForAPoint + 1);
}

float LeaguePlayController::getAvgRT(const Units& side) {
  int sum = 0, count = 0;
  for (const GameObject& unit : side) {
    if (!unit) continue;
    const HeroData& hero = *unit->get<StageUnitStatus>()->GetHeroData();
    sum += hero.Rank + hero.Tech;
    ++count;
  }
  return count == 0 ? 0 : float(sum) / float(count);
}
