// StagePlayController: the report of a battle that is over, and the figures that its points are calculated from.
#include <algorithm>

#include "battle/flow/battle_result.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/game_time_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/stage_unit_status.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "modes/campaign/world/world_requests.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"

using namespace engine;
using namespace battle;

namespace {

constexpr std::size_t partySize = 5;  // in a duel the opponents follow in the same list
constexpr float pointsPerChallengeLevel = 0.1f;

// Makes a new report without rewards. It is shown as it is for an unrecorded battle or a failed
// request; after a successful one, SetResult adds the rewards.
SharedRef<ResultUIData> worldResult(bool isWin) {
  const auto result = std::make_shared<ResultUIData>();
  result->initStage();
  result->isWin = isWin;
  return result;
}

void creditProgress(const StageEnd& reply, bool isWin, int gainedExp) {
  // Stage and challenge come from the reply, not from the current battle mode. The challenge is
  // completed by a win alone, but experience counts after a defeat too.
  const int challenge = StageDataScript::GET(reply.stage_id)->challengeAt(reply.stage_now);
  if (isWin) UserData::Instance()->SetCompleteChallenge(reply.stage_id, challenge);
  const bool isChallenge = battleMode().isChallenge;
  if (gainedExp >= 1) UserRecord::Instance()->UpdateExp(!isChallenge, isChallenge, 0, 0, 0, 0);
}

// Adds up `share` of all heroes of the party, each cut to a whole number.
template <class Share>
int sumOverParty(const Units& heros, Share share) {
  int sum = 0;
  // Stops at the shorter of the list and the party, and skips empty slots. Each share is cut
  // before it is added, so 10.9 and 10.9 give 20, not 21.
  for (std::size_t slot = 0; slot < std::min(heros.size(), partySize); ++slot)
    if (heros[slot]) sum += int(share(*heros[slot]->get<StageUnitStatus>()));
  return sum;
}

}  // namespace

// Pending begins with SetGameEnd, well before SetResult, so it also covers the stories, the
// closing animations and the wait for the reply.
bool StagePlayController::isResultPending() const { return isOver && !hub()->ResultUIManager->object().active(); }

void StagePlayController::SetResult(bool isWin) {
  const Ref<ResultUIManager> screen = hub()->ResultUIManager;
  // A battle that wasn't recorded isn't reported: the battle log is that of an earlier one, which has been reported
  // already.
  if (!isRecorded) return screen->ResultOn(worldResult(isWin), 0);

  // Exp is copied before the request goes out, because the reply holds the new total: 1250 after
  // 1200 means 50 gained.
  StageEnd::Request([screen, isWin, expBefore = UserData::Instance()->Exp](const StageEnd& reply) {
    if (!reply.IsSucceed()) return showUnpaidResult(screen, worldResult(isWin));
    const int gainedExp = reply.user_exp - expBefore;
    creditProgress(reply, isWin, gainedExp);
    // Tested after creditProgress, so that progress is credited even without a screen to show it.
    if (!screen) return;

    const SharedRef<ResultUIData> result = worldResult(isWin);
    addBattleRewards(*result, reply, gainedExp);
    result->AddSpray(reply.r_spray_id);
    result->AddItem(reply.r_item_id);
    showResult(screen, result);
  });
}

// Returns the formula as text, not its value. With 30 s left, 4 survivors, 12 kills, 5000 damage
// given, 2000 taken and rank 1.2, it works out to 51200 * 1.2 = 61440.
std::string StagePlayController::calculationResultPoint() const {
  return format("({0}*100+{1}*10000+{2}*100+{3}+{4})*{5}", float(hub()->gameTimeManager->GetRemainTime()),
                float(getSurvivalCount()), float(getKillCount()), getGiveAllDamage(), getGetAllDamage(),
                getRankPoint());
}

// In a challenge, part 1 gives 1 and part 3 gives 2 * 0.1 + 1 = 1.2.
float StagePlayController::getRankPoint() const {
  return battleMode().isChallenge ? float(battleMode().stagePart - 1) * pointsPerChallengeLevel + 1 : 1;
}

int StagePlayController::getSurvivalCount() const {
  // The lambda's bool becomes 1 or 0, so the sum is a count.
  return sumOverParty(hmanager->heros, [](const StageUnitStatus& hero) {
    return hero.getUnit()->kind == Unit::KIND::HERO && !hero.isEnd();
  });
}

int StagePlayController::getKillCount() const {
  // Kills of fallen heroes count as well, since isEnd isn't tested.
  return sumOverParty(hmanager->heros, [](const StageUnitStatus& hero) { return hero.dmgStat->killCount; });
}

float StagePlayController::getGiveAllDamage() const {
  return float(sumOverParty(hmanager->heros, [](const StageUnitStatus& hero) {
    return hero.dmgStat->commonGiveDamage + hero.dmgStat->skillGiveDamage;
  }));
}

float StagePlayController::getGetAllDamage() const {
  return float(sumOverParty(hmanager->heros, [](const StageUnitStatus& hero) {
    return hero.dmgStat->commonGetDamage + hero.dmgStat->skillGetDamage;
  }));
}
