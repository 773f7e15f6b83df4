#include "data/player/lineup_requests.h"

#include "data/player/account_events.h"
#include "engine/data/json.h"

namespace {

void check(LineupManager::KIND kind) { expect(unsigned(kind) < LineupManager::MAX, "no such line-up"); }

}  // namespace

// LineupManager applies these two replies itself, in their callbacks.
void HeroSetLineup::Succeed() { check(kind); }
void HeroSetFormation::Succeed() { check(kind); }

void HeroSetChainAttack::Succeed() {
  check(kind);
  LineupManager::Instance()->beginOwnLineup(kind);
  LineupManager::Instance()->SetChainAttack(kind, chain_attack);
  AccountEvents::lineupChanged();
}

void HeroSetAllChainAttack::Request(const ChainAttack& sets, const Callback& callback) {
  Post({{"chain_attack", engine::toJson(sets)}}, callback);
}

void HeroSetAllChainAttack::Succeed() {
  if (!chain_attack) return;
  for (int number = 0; number < LineupManager::MAX; ++number) {
    const auto kind = LineupManager::KIND(number);
    LineupManager::Instance()->SetChainAttack(kind, chain_attack->of(kind));
  }
  AccountEvents::lineupChanged();
}
