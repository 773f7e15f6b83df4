#include "battle/buffs/summon_buff.h"

#include <algorithm>
#include <utility>

#include "battle/buffs/stage_buff_handler.h"
#include "battle/hud/hero_state_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "core/base/mathfx.h"
#include "data/tables/buff_kind.h"

void BuffSummon::DoBegin() {
  const int more = int(buffhandler->getBuffValue(Unit::BUFF_KIND::BUFF_SUMMON_COUNT));
  IBuff::DoBegin();
  summons = anihandler->playSummon(Mathfx::ROUND(Script->Value), Mathfx::ROUND(Script->Value2) + more, Script->Position,
                                   Attacker);
  UpdateTimer();
}

void BuffSummon::DoProcess() {
  IBuff::DoProcess();
  UpdateTimer();
}

void BuffSummon::DoEnd() {
  IBuff::DoEnd();
  const Units left = std::exchange(summons, {});
  if (isHolding()) anihandler->releaseSummonHolds(int(left.size()));
  for (const GameObject& summon : left)
    if (summon) removeSummon(summon);
}

bool BuffSummon::has(const GameObject& summon) const { return summon && std::ranges::count(summons, summon) > 0; }

void BuffSummon::lose(const GameObject& summon) {
  std::erase(summons, summon);
  if (isHolding()) anihandler->releaseSummonHolds(1);
  if (summons.empty()) buffhandler->removeActiveBuff(*this);
}

void BuffSummon::UpdateTimer() const {
  for (const GameObject& summon : summons)
    if (const auto gauge = summon ? summon->get<HeroStateManager>() : nullptr) gauge->UpdateTimer(removeTime);
}

void BuffSummon::removeSummon(const GameObject& summon) const {
  const auto actions = summon->get<StageAnimationHandler>();
  if (isHolding()) actions->SetCollider(false);
  actions->checkDie(nullptr);
}
