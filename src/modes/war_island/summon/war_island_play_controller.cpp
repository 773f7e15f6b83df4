#include "modes/war_island/summon/war_island_play_controller.h"

#include "app/game_master.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/battle_result.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/units/stage_unit_controller.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/motion/clip_player.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"

using namespace engine;
using namespace battle;

REGISTER(WarIslandPlayController)

namespace {

constexpr float entranceOverlap = 2;  // seconds from the start of the heroes' entrance to the end of the boss's

float entranceTime(const SceneObject& boss) {
  const Ref<ClipState> come = boss.get<ClipPlayer>()->state("come");
  return come ? come->length() : 0;
}

}  // namespace

void WarIslandPlayController::init() {
  ArenaPlayController::init();
  mapRadius = arenaRadius;
}

void WarIslandPlayController::StartBattleScene() {
  start(camera()->playBlendingBattleCameraAnimation(true));
  start(PlayStartBattle());
}

Sequence WarIslandPlayController::PlayStartBattle() {
  if (const GameObject boss = hub()->unitController->GetSuperMonster()) {
    boss->get<StageAIHandler>()->startMobMove();
    co_await seconds(std::max(0.f, entranceTime(*boss) - entranceOverlap));
  }
  hmanager->playHeroScene();
}

void WarIslandPlayController::StartPlay(float) {
  isStart = true;
  StageAIHandler::startAllAINextEvent();
}

void WarIslandPlayController::startWave() { StageAIHandler::startAllAINextEvent(); }

void WarIslandPlayController::CheckGameEnd(bool immediatelyDefeat, bool isBlue) {
  if (isOver) return;
  if (immediatelyDefeat || (isBlue && hmanager->CheckBlueDefeat())) return sendOutcome(Defeat);
  if (!isBlue && isMobDefeat()) sendOutcome(Win);
}

float WarIslandPlayController::getRankPoint() const { return rankPointOf(UserRecord::Instance()->SummonRank); }

void WarIslandPlayController::SetResult(bool isWin) {
  if (GameMaster::Instance()->Mode == CommandModes::REPLAY) return;
  const int expBefore = UserData::Instance()->Exp, hpBefore = UserRecord::Instance()->GetSummonCoreHP();
  SummonEnd::Request([=, screen = hub()->ResultUIManager](const SummonEnd& reply) {
    const auto result = std::make_shared<ResultUIData>();
    result->initSummon(hpBefore);
    result->isWin = isWin;
    if (!reply.IsSucceed()) return showUnpaidResult(screen, result);

    const int gainedExp = reply.user_exp - expBefore;
    if (gainedExp > 0) UserRecord::Instance()->UpdateExp(0, 0, 0, 1, 0, 0);
    addBattleRewards(*result, reply, gainedExp);
    showResult(screen, result);
  });
}
