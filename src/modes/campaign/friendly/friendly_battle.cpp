#include "modes/campaign/friendly/friendly_battle.h"

#include <charconv>

#include "battle/flow/battle_result.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "core/base/capped_sum.h"
#include "engine/base/number.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"

using namespace engine;
using battle::hub;

REGISTER(FriendlyPlayController)

std::unique_ptr<ISettingManager> FriendlyFactoryManager::makeSetUp() const {
  return std::make_unique<FriendlySettingManager>();
}

Sequence FriendlySettingManager::Loading() {
  sendDuel(LineupManager::FRIENDLY, LineupManager::ENEMY::FRIENDLY);
  co_await nextFrame();
}

void FriendlySettingManager::AddPlayController(const GameObject& parent) { parent->add<FriendlyPlayController>(); }

std::string FriendlyPlayController::calculationResultPoint() const {
  const float deeds = float(hub()->gameTimeManager->GetRemainTime()) + float(getSurvivalCount()) +
                      float(getKillCount()) + getGiveAllDamage() + getGetAllDamage();
  std::array<char, 32> text;
  return {text.data(),
          std::to_chars(text.begin(), text.end(), deeds * getRankPoint(), std::chars_format::general, 7).ptr};
}

void FriendlyPlayController::SetResult(bool isWin) {
  if (isReplay) return;
  const int point = capped(std::int64_t(parseDouble(calculationResultPoint()).value_or(0)));
  FriendlyEnd::Request([screen = hub()->ResultUIManager, isWin, point](const FriendlyEnd& reply) {
    if (!screen) return;
    const auto result = std::make_shared<ResultUIData>();
    result->initFriendly();
    result->isWin = isWin;
    if (!reply.IsSucceed()) return showUnpaidResult(screen, result);
    result->AddPoint(point, 0);
    showResult(screen, result);
  });
}
