// Requests to the server that change a hero.
#include "data/player/account_events.h"
#include "data/player/chain_attack.h"
#include "data/player/hero_data.h"
#include "data/player/hero_requests.h"
#include "data/player/lineup_manager.h"
#include "data/player/user_record.h"
#include "data/tables/item_script.h"

namespace {

// The callback shares ownership of the hero, so the hero survives until the answer even if a login
// rebuilds the registry meanwhile. The reply's type selects the overload of Replied.
template <class Reply>
auto whenAnswered(std::shared_ptr<HeroData> hero, HeroData::Result result) {
  return [hero = std::move(hero), result = std::move(result)](const Reply& reply) { hero->Replied(reply, result); };
}

}  // namespace

// This and the other requests use shared_from_this, so the hero must be owned by a shared pointer,
// as those made in INIT are; a hero on the stack would cause an exception.
void HeroData::RequestUpgrade(int new_rank, int new_tech, Result result) {
  HeroUpgrade::Request(ID(), new_rank, new_tech, whenAnswered<HeroUpgrade>(shared_from_this(), std::move(result)));
}
void HeroData::RequestOverclock(int new_rank, int new_tech, Result result) {
  HeroOverclock::Request(ID(), new_rank, new_tech, whenAnswered<HeroOverclock>(shared_from_this(), std::move(result)));
}

void HeroData::RequestEquipMod(int mod_index, int mod_id, Result result) {
  ModEquip::Request(ID(), mod_index, mod_id, whenAnswered<ModEquip>(shared_from_this(), std::move(result)));
}

void HeroData::RequestEquipItem(int item_id, Result result) {
  ItemEquip::Request(ID(), item_id, whenAnswered<ItemEquip>(shared_from_this(), std::move(result)));
}

// Both levels are set before the abilities are computed, as the rank affects the hero's share and
// the tech the item's.
void HeroData::upgrade(int rank, int tech) {
  Rank = rank;
  Tech = tech;
  updateAbility();
}

void HeroData::Replied(const HeroUpgrade& reply, const Result& result) {
  if (!reply.IsSucceed()) return;
  // Remembered before the upgrade overwrites Rank. The lineup is thus told only when the hero
  // crosses the limit: with a limit of 3, going from 2 to 3 counts, but from 3 to 4 doesn't.
  const bool wasTooLow = Rank < ChainAttack::leastRank;
  upgrade(reply.rank, reply.tech);
  if (wasTooLow && Rank >= ChainAttack::leastRank) LineupManager::Instance()->SetChainAttackWithRankUp(ID());
  AccountEvents::heroChanged(*this);
  result(true);
}

void HeroData::Replied(const HeroOverclock& reply, const Result& result) {
  if (!reply.IsSucceed()) return;
  // The request itself succeeded, but unchanged levels in the reply mean that the overclocking
  // attempt failed.
  if (reply.rank == Rank && reply.tech == Tech) {
    result(false);
    UserRecord::Instance()->UpdateOverClockFail();
    return AccountEvents::overclockFailed();
  }
  // Called before the upgrade, while the hero still has its old levels, so that the event gets
  // both the old and the new ones.
  AccountEvents::overclocked(*this, reply.rank, reply.tech);
  upgrade(reply.rank, reply.tech);
  AccountEvents::heroChanged(*this);
  result(true);
}

void HeroData::Replied(const ModEquip& reply, const Result& result) {
  if (reply.IsSucceed()) {
    // `mod_index` counts from 0; at() throws if it is outside the slots.
    ModID.at(std::size_t(reply.mod_index)) = reply.mod_id;
  }
  result(reply.IsSucceed());
}

void HeroData::Replied(const ItemEquip& reply, const Result& result) {
  if (reply.IsSucceed()) {
    Item = ItemScript::GET(reply.item_id);
    // The new item's abilities are taken at the hero's present tech, which the exchange doesn't
    // alter.
    updateAbility();
    AccountEvents::heroChanged(*this);
  }
  result(reply.IsSucceed());
}
