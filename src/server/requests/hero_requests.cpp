// Requests about heroes: levels, equipment, explorations and statistics.
#include "data/player/hero_requests.h"
#include "data/tables/item_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/super_mods.h"
#include "engine/base/number.h"
#include "heroes/hero/build_request.h"
#include "heroes/hero/hero_upgrade_script.h"
#include "rules/errors.h"
#include "rules/exploration.h"
#include "rules/levels.h"
#include "server/account.h"
#include "server/battles.h"
#include "server/community/statistics.h"
#include "server/contains.h"
#include "server/requests.h"

using Call = GameServer::Call;
using engine::Date;

namespace {

HeroInfo& heroOf(const Call& call) { return call.account().hero(call.number("hero_id")); }

// ---- Levels

void payForLevels(const Call& call, const HeroInfo& hero, int rank, int tech, HeroLevels& reply) {
  const Rows<HeroUpgradeScript>& steps = call.game.tables.upgrades;
  require(std::max(rank, tech) <= int(steps.size()), Error::Locked);
  for (int level = hero.r; level < rank; ++level) reply.c_gold += steps[std::size_t(level)].Gold;
  for (int level = hero.t; level < tech; ++level) reply.c_chip += steps[std::size_t(level)].Chip;
  call.account().pay(Goods().AddGold(reply.c_gold).AddChip(reply.c_chip));
}

void upgrade(const Call& call, HeroUpgrade& reply) {
  HeroInfo& hero = heroOf(call);
  const int rank = call.number("new_rank"), tech = call.number("new_tech");
  require(rank >= hero.r && tech >= hero.t && (rank > hero.r || tech > hero.t), Error::BadRequest);
  require(std::max(rank, tech) <= level::highest, Error::Locked);
  payForLevels(call, hero, rank, tech, reply);
  reply.rank = hero.r = rank;
  reply.tech = hero.t = tech;
}

void overclock(const Call& call, HeroOverclock& reply) {
  HeroInfo& hero = heroOf(call);
  const int rank = call.number("new_rank"), tech = call.number("new_tech");
  require(level::isHighest(hero.r, hero.t), Error::Locked);
  require((rank == hero.r + 1 && tech == hero.t) || (rank == hero.r && tech == hero.t + 1), Error::BadRequest);
  payForLevels(call, hero, rank, tech, reply);
  int& level = rank > hero.r ? hero.r : hero.t;
  if (call.game.dice.chance(level::overclockChance(level)))
    ++level;
  else
    ++call.account().school_record_info.OverclockFail;
  reply.rank = hero.r;
  reply.tech = hero.t;
}

void changeSkill(const Call& call, HeroChangeSkill& reply) {
  HeroInfo& hero = heroOf(call);
  reply.skill_ix = call.number("skill_ix");
  require(reply.skill_ix == 0 || reply.skill_ix == 1, Error::BadRequest);
  require(hero.r >= StageUnitScript::REQ_RANK_ADDITIONAL_SKILL2, Error::Locked);
  hero.s = reply.skill_ix;
}

// ---- Equipment

void equipSkin(const Call& call, HeroEquipSkin& reply) {
  HeroInfo& hero = heroOf(call);
  reply.skin_id = hero.skin = call.number("skin_id");
  if (hero.skin == 0) return;
  require(call.game.tables.skins.named(hero.skin).HeroID == hero.id, Error::BadRequest);
  require(contains(call.account().skin_list, hero.skin), Error::NotOwned);
}

void equipSpray(const Call& call, HeroEquipSpray& reply) {
  HeroInfo& hero = heroOf(call);
  reply.spray_id = hero.spray = call.number("spray_id");
  if (hero.spray == 0) return;
  call.account().pay(Goods().AddSpray(call.game.tables.sprays.named(hero.spray).ID));
  reply.spray_count = Account::count(call.account().spray_info, hero.spray);
}

std::array<int*, level::modSlots> modsOf(HeroInfo& hero) { return {&hero.m0, &hero.m1, &hero.m2, &hero.m3, &hero.m4}; }

bool isSuper(const Call& call, int mod) {
  const ModScript* const found = call.game.tables.mods.find(mod);
  return found && found->Rank == thing::SUPER;
}

void putInSlot(const Call& call, HeroInfo& hero, int slot, int mod) {
  require(slot >= 0 && slot < level::modSlots, Error::BadRequest);
  require(level::isModSlotOpen(slot, hero.t), Error::Locked);
  *modsOf(hero)[std::size_t(slot)] = call.game.tables.mods.named(mod).ID;
}

void requireRoomForSupers(const Call& call, HeroInfo& hero) {
  const auto isOne = [&call](const int* mod) { return isSuper(call, *mod); };
  require(std::ranges::count_if(modsOf(hero), isOne) <= mostSuperMods(hero.t), Error::NoRoom);
}

// Takes the mod from the account or, if it is the last copy of a super mod, the price of another copy. Returns what was
// taken.
Goods payForMod(const Call& call, int mod) {
  const bool isKept = isSuper(call, mod) && Account::count(call.account().mod_info, mod) == 1;
  const Goods price =
      isKept ? Goods().AddGold(ModScript::lastSuperGold).AddChip(ModScript::lastSuperChips) : Goods().AddMod(mod);
  call.account().pay(price);
  return price;
}

void equipMod(const Call& call, ModEquip& reply) {
  HeroInfo& hero = heroOf(call);
  reply.mod_index = call.number("mod_index");
  reply.mod_id = call.number("mod_id");
  putInSlot(call, hero, reply.mod_index, reply.mod_id);
  requireRoomForSupers(call, hero);
  const Goods price = payForMod(call, reply.mod_id);
  reply.c_gold = price.gold;
  reply.c_chip = price.chip;
  reply.mod_count = Account::count(call.account().mod_info, reply.mod_id);
}

// Equips an item. A hero can only use items of the kind that it starts with.
void putInHand(const Call& call, HeroInfo& hero, int id) {
  const GameTables& tables = call.game.tables;
  const ItemScript& item = tables.items.named(id);
  require(item.KindID == tables.items.named(tables.units.named(hero.id).default_item).KindID, Error::BadRequest);
  call.account().pay(Goods().AddItem(item.ID));
  hero.i = item.ID;
}

void equipItem(const Call& call, ItemEquip& reply) {
  reply.item_id = call.number("item_id");
  putInHand(call, heroOf(call), reply.item_id);
  reply.item_count = Account::count(call.account().item_info, reply.item_id);
}

// Equips several mods and an item. If one of them is refused, none is equipped.
void equipBuild(const Call& call, HeroEquipBuild& reply) {
  HeroInfo& hero = heroOf(call);
  std::vector<int> added;
  for (int slot = 0; slot < level::modSlots; ++slot) {
    const int mod = call.number("m" + std::to_string(slot));
    if (mod == 0 || mod == *modsOf(hero)[std::size_t(slot)]) continue;
    putInSlot(call, hero, slot, mod);
    added.push_back(mod);
  }
  requireRoomForSupers(call, hero);
  for (const int mod : added) {
    const Goods price = payForMod(call, mod);
    reply.c_gold += price.gold;
    reply.c_chip += price.chip;
    reply.used_mod.insert(reply.used_mod.end(), price.mod.begin(), price.mod.end());
  }
  if (const int item = call.number("item_id"); item != hero.i) {
    putInHand(call, hero, item);
    reply.used_item.push_back(item);
  }
  reply.item_id = hero.i;
  for (const int* const mod : modsOf(hero)) reply.mod_id.push_back(*mod);
}

// ---- Explorations

// Returns the exploration slot of a hero; for 0, a free slot. Refuses with `otherwise` if there is none.
std::size_t slotOf(const HeroWorkInfo& work, int hero, Error otherwise) {
  const auto slot = std::ranges::find(work.exploration_hero, hero);
  require(slot != work.exploration_hero.end(), otherwise);
  return std::size_t(slot - work.exploration_hero.begin());
}

void setSlot(HeroWorkInfo& work, std::size_t slot, int hero = 0, int hours = 0) {
  work.exploration_hero.at(slot) = hero;
  work.exploration_hour.at(slot) = hours;
  const double end = hero == 0 ? 0 : (Date::utcNow() + std::chrono::hours(hours)).toUnix();
  work.exploration_time.at(slot) = std::to_string(std::int64_t(end));
}

void requireFreeToLeave(const Account& account, const GameTables& tables, int hero) {
  require(!account.isExploring(hero), Error::HeroBusy);
  for (int kind = 0; kind < lineup::MAX; ++kind)
    require(!contains(account.lineup(lineup::Kind(kind)), hero), Error::HeroBusy);
  const auto isOfItsRace = [&](int other) {
    return other != 0 && tables.units.named(other).race == tables.units.named(hero).race;
  };
  require(std::ranges::count_if(account.hero_work_info.exploration_hero, isOfItsRace) < exploration::mostOfARace,
          Error::NoRoom);
}

void explore(const Call& call, HeroExplorationStart& reply) {
  Account& account = call.account();
  HeroWorkInfo& work = account.hero_work_info;
  const int hero = heroOf(call).id, distance = call.number("distance");
  require(distance >= HeroExplorationStart::callBack && distance <= HeroExplorationStart::far, Error::BadRequest);
  const bool leaves = distance != HeroExplorationStart::callBack;
  if (leaves) requireFreeToLeave(account, call.game.tables, hero);

  const std::size_t slot = leaves ? slotOf(work, 0, Error::NoRoom) : slotOf(work, hero, Error::NotFound);
  reply.number = int(slot) + 1;
  reply.exploration_hero = leaves ? hero : 0;
  constexpr std::array hoursByDistance{0, exploration::nearHours, exploration::farHours};
  reply.exploration_hour = hoursByDistance[std::size_t(distance)];
  reply.c_gold = reply.exploration_hour * exploration::price;
  account.pay(Goods().AddGold(reply.c_gold));
  setSlot(work, slot, reply.exploration_hero, reply.exploration_hour);
  reply.exploration_time = work.exploration_time[slot];
}

void countExploration(SchoolInfo& done, Unit::RACE race) {
  ++done.TotalExplorationCount;
  done.HistoryExplorationCount += race == Unit::RACE::HISTORY;
  done.MythologyExplorationCount += race == Unit::RACE::MYTHOLOGY;
  done.LiteratureExplorationCount += race == Unit::RACE::LITERATURE;
}

void comeHome(const Call& call, HeroExplorationEnd& reply) {
  Account& account = call.account();
  HeroWorkInfo& work = account.hero_work_info;
  const int number = call.number("number");
  require(number >= 1 && number <= int(work.exploration_hero.size()), Error::BadRequest);
  const std::size_t slot = std::size_t(number - 1);
  require(work.exploration_hero[slot] != 0, Error::NotFound);
  require(Date::utcNow().toUnix() >= engine::parseDouble(work.exploration_time.at(slot)), Error::NotReached);

  const Goods goods = rewards::exploration(luckOf(call), work.exploration_hour.at(slot));
  account.gain(goods, call.game.tables);
  countExploration(account.school_record_info, call.game.tables.units.named(work.exploration_hero[slot]).race);
  setSlot(work, slot);
  reply.r_chip = {goods.chip};
  reply.r_mod = goods.mod;
  reply.r_item = goods.item;
  reply.r_spray = goods.spray;
}

void tellRecords(const Call& call, HeroRecord& reply) {
  const std::shared_ptr<const BattlesByHero> battles = battlesByHero(call.game);
  const auto sum = [&](lineup::Kind kind, std::vector<std::int64_t>& plays, std::vector<std::int64_t>& wins) {
    for (const int hero : reply.id) {
      const Battles& its = battles->at(kind).at(std::size_t(hero));
      plays.push_back(its.plays), wins.push_back(its.wins);
    }
  };
  reply.id = call.game.tables.heroes;
  sum(lineup::WORLD, reply.w, reply.w_w);
  sum(lineup::LEAGUE, reply.l, reply.l_w);
  sum(lineup::DEFENCE, reply.d, reply.d_w);
  sum(lineup::SUMMON, reply.s, reply.s_w);
  sum(lineup::CONQUEST, reply.q, reply.q_w);
  sum(lineup::COMPETITION, reply.p, reply.p_w);
}

}  // namespace

void registerHeroRequests(GameServer& game) {
  game.answer<HeroUpgrade>(upgrade);
  game.answer<HeroOverclock>(overclock);
  game.answer<HeroChangeSkill>(changeSkill);
  game.answer<HeroEquipSkin>(equipSkin);
  game.answer<HeroEquipSpray>(equipSpray);
  game.answer<ModEquip>(equipMod);
  game.answer<ItemEquip>(equipItem);
  game.answer<HeroEquipBuild>(equipBuild);
  game.answer<HeroExplorationStart>(explore);
  game.answer<HeroExplorationEnd>(comeHome);
  game.answer<HeroRecord>(tellRecords);
}
