/*
 * Sends requests about heroes and applies the successful replies to the account and the registry.
 * The Succeed methods check the reply where needed and then deduct what was used up or paid.
 * Requests for skins and sprays carry the hero's ID along, since Succeed needs it to find the
 * hero. Battle results take a longer path: the reply must cover the whole registry, then each
 * hero's numbers are stored, and finally the heroes are ranked per mode.
 */
#include "data/player/hero_requests.h"

#include <algorithm>

#include "data/player/account_events.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"

namespace {

// The fields for a mode's results, in the reply and in HeroRecords.
struct Mode {
  // The reply holds its numbers in columns: entry i of each list belongs to the hero with the ID
  // at entry i of `id`.
  std::vector<std::int64_t> HeroRecord::*plays, HeroRecord::*wins;
  void (HeroRecords::*store)(std::int64_t, std::int64_t);
  std::int64_t HeroRecords::* storedWins;
  void (HeroRecords::*setRank)(int);
};
using Reply = HeroRecord;
using Hero = HeroRecords;
// Checking, storing and ranking all loop over this table, so a row here is enough to include a
// mode in the three steps.
constexpr Mode modes[] = {
    {&Reply::w, &Reply::w_w, &Hero::SetWorldFromServer, &Hero::WorldWinFromServer, &Hero::SetWorldRankFromServer},
    {&Reply::l, &Reply::l_w, &Hero::SetLeagueFromServer, &Hero::LeagueWinFromServer, &Hero::SetLeagueRankFromServer},
    {&Reply::d, &Reply::d_w, &Hero::SetDefenceFromServer, &Hero::DefenceWinFromServer, &Hero::SetDefenceRankFromServer},
    {&Reply::s, &Reply::s_w, &Hero::SetSummonFromServer, &Hero::SummonWinFromServer, &Hero::SetSummonRankFromServer},
    {&Reply::q, &Reply::q_w, &Hero::SetConquestFromServer, &Hero::ConquestWinFromServer,
     &Hero::SetConquestRankFromServer},
    {&Reply::p, &Reply::p_w, &Hero::SetCompetitionFromServer, &Hero::CompetitionWinFromServer,
     &Hero::SetCompetitionRankFromServer},
};

// Equal lengths of the ID list and of both lists of each mode let setRecord use one index for all
// of them without further checks.
bool coversAllHeroes(const HeroRecord& reply) {
  const std::size_t heroes = std::size_t(HeroData::COUNT());
  return reply.id.size() == heroes && std::ranges::all_of(modes, [&](const Mode& mode) {
           return (reply.*mode.plays).size() == heroes && (reply.*mode.wins).size() == heroes;
         });
}

void rankHeroes(const Mode& mode) {
  // This copies the list of references, so sorting leaves the registry in table order while the
  // ranks still reach the registered heroes.
  HeroData::Heroes heroes = HeroData::GET_HERO_DATAS();
  // Heroes with equal victories keep the table's order and still get different places: victories
  // of 50, 80 and 50 lead to the places 2, 1 and 3.
  std::ranges::stable_sort(heroes, std::greater(), [&](const auto& hero) { return (*hero).*mode.storedWins; });
  for (int rank = 0; const engine::SharedRef<HeroData>& hero : heroes) ((*hero).*mode.setRank)(++rank);
}

}  // namespace

void HeroLevels::pay() const {
  UserData::Instance()->DecGold(c_gold);
  UserData::Instance()->DecChip(c_chip);
}

void HeroEquipSkin::Request(int hero_id, int skin, const Callback& callback) {
  // The record goes along with the request, so that `wearer` is known when Succeed runs.
  HeroEquipSkin record;
  record.wearer = hero_id;
  Post({{"hero_id", hero_id}, {"skin_id", skin}}, callback, record);
}

void HeroEquipSkin::Succeed() {
  const engine::SharedRef<HeroData> hero = HeroData::GET(wearer);
  if (!hero) return;
  // Request doesn't fill in `skin_id`, so the skin applied here is the one from the reply.
  hero->ApplySkin(skin_id);
  AccountEvents::heroChanged(*hero);
}

void HeroEquipSpray::Request(int hero_id, int spray, const Callback& callback) {
  HeroEquipSpray record;
  record.wearer = hero_id;
  Post({{"hero_id", hero_id}, {"spray_id", spray}}, callback, record);
}

void HeroEquipSpray::Succeed() {
  // Putting on a spray uses up one piece; ID 0 stands for no spray and costs nothing.
  if (spray_id != 0) UserData::Instance()->DecSpray(spray_id, 1);
  if (const engine::SharedRef<HeroData> hero = HeroData::GET(wearer)) hero->ApplySpray(spray_id);
  // This follows both changes, so that whatever reacts to the update sees the new spray and the
  // reduced stock.
  UserData::Instance()->UpdateData();
}

void ModEquip::Succeed() {
  const TableRow<ModScript> mod = ModScript::GET(mod_id);
  // Checked before anything is deducted.
  expect(mod && mod_index >= 0 && mod_index < HeroData::MOD_MAX, "no such mod or slot");
  UserData& user = *UserData::Instance();
  int held = 0;
  user.GetModCount(mod_id, held);
  // Usually one copy of the mod is used up and nothing else is paid. Only the single remaining
  // copy of a SUPER mod is kept, and chips and gold are paid instead: with 2 copies one is taken,
  // with 1 the costs below apply.
  if (mod->Rank != UIDefine::SUPER || held != 1) return user.DecMod(mod_id, 1);
  user.DecChip(c_chip);
  user.DecGold(c_gold);
}

void ItemEquip::Succeed() {
  expect(bool(ItemScript::GET(item_id)), "no such item");
  UserData::Instance()->DecItem(item_id, 1);
}

void HeroExplorationStart::Succeed() {
  // `number` counts from 1, whereas the exploration functions of HeroData take an index from 0.
  expect(number >= 1 && number <= HeroData::EXPLORATION_MAX, "no such slot");
  UserData::Instance()->DecGold(c_gold);
}

void HeroRecord::Request(const std::function<void()>& show) {
  // The results are stored before `show` runs, so that it reads the new numbers. `show` may be
  // empty.
  const auto answered = [show](const HeroRecord& reply) {
    reply.setRecord();
    if (show) show();
  };
  Post({}, answered, {}, [&](float) {
    if (show) show();
  });
}

void HeroRecord::setRecord() const {
  // A reply that doesn't match the registry in size is ignored as a whole, and the previous
  // results stay.
  if (!coversAllHeroes(*this)) return;
  for (std::size_t i = 0; i < id.size(); ++i) {
    const engine::SharedRef<HeroData> hero = HeroData::GET(id[i]);
    if (!hero) return;
    for (const Mode& mode : modes) ((*hero).*mode.store)((this->*mode.plays)[i], (this->*mode.wins)[i]);
  }
  // Ranking needs a loop of its own, because a hero's place depends on the victories of all the
  // others.
  for (const Mode& mode : modes) rankHeroes(mode);
}
