#include "heroes/combine/combine_requests.h"

#include "data/player/add_resource_data.h"
#include "data/player/hero_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "heroes/inventory/piece.h"
#include "lobby/alarms/popup_alarm_manager.h"

namespace {

using Thing = Piece::Kind;
using ByRank = std::array<int, UIDefine::MAX>;

template <class Count>
void expectCounts(const std::vector<Count>& list) {
  const auto isSound = [](const Count& taken) { return taken.c > 0 && taken.c <= UIDefine::MOD_HAVE_MAX; };
  expect(std::ranges::all_of(list, isSound), "no such count");
}

template <class Count>
ByRank take(Thing kind, const std::vector<Count>& list) {
  UserData& user = *UserData::Instance();
  ByRank taken{};
  for (const auto& [id, count] : list) {
    if (kind == Thing::Spray) user.DecSpray(id, count);
    if (kind == Thing::Mod) user.DecMod(id, count);
    if (kind == Thing::Item) user.DecItem(id, count);
    taken.at(Piece{kind, id}.rank()) += count;
  }
  return taken;
}

template <class Count>
ByRank split(Thing kind, const SplitResult<Count>& reply, const char* what) {
  expectCounts(reply.list);
  const ByRank taken = take(kind, reply.list);
  UserData::Instance()->IncResouce(RecordTypes::Place::ToChips, AddResourceData().AddChip(reply.r_chip), what);
  return taken;
}

// Removes the used pieces first, as the server does: a full stack would have no space for the new one.
template <class Mix>
void mix(Thing kind, const Mix& reply, const AddResourceData& made, const char* what) {
  expectCounts(reply.list);
  expect(reply.count < 1 || Piece{kind, reply.made}.isKnown(), "no such piece");
  UserData::Instance()->DecGold(reply.c_gold);
  take(kind, reply.list);
  if (reply.count > 0) UserData::Instance()->IncResouce(RecordTypes::Place::Combination, made, what);
}

// Resets a hero that was combined, in case the player gets it again. The records of all players with this hero stay;
// what was spent on the hero is returned by mail.
void dismiss(HeroData& hero) {
  HeroData fresh(hero.ID(), 0, 0);
  static_cast<HeroRecords&>(fresh) = hero;
  hero = fresh;
}

}  // namespace

void SprayToChip::Succeed() {
  const ByRank sprays = split(Thing::Spray, *this, "Spray");
  UserRecord::Instance()->UpdateSplitCount(0, 0, 0, 0, 0, sprays[UIDefine::NONE], sprays[UIDefine::RARE]);
  announceLessons();
}

void ModToChip::Succeed() {
  const ByRank mods = split(Thing::Mod, *this, "mod");
  UserRecord::Instance()->UpdateSplitCount(0, 0, mods[UIDefine::NONE], mods[UIDefine::RARE], mods[UIDefine::LEGENDARY],
                                           0, 0);
  announceLessons();
}

void ItemToChip::Succeed() {
  const ByRank items = split(Thing::Item, *this, "item");
  UserRecord::Instance()->UpdateSplitCount(items[UIDefine::NONE], items[UIDefine::RARE], 0, 0, 0, 0, 0);
  announceLessons();
}

void ModMix::Succeed() {
  mix(Thing::Mod, *this, AddResourceData().AddMod(made), "mod");
  UserRecord::Instance()->UpdateCombineCount(0, 0, 1);
  announceLessons();
}

void ItemMix::Succeed() {
  mix(Thing::Item, *this, AddResourceData().AddItem(made), "item");
  UserRecord::Instance()->UpdateCombineCount(0, 1, 0);
  announceLessons();
}

void HeroMix::Succeed() {
  expect(bool(HeroData::GET(made)), "no such hero");
  UserData::Instance()->DecGold(c_gold);
  bool bringsMail = false;
  for (const int id : list) {
    const engine::SharedRef<HeroData> hero = HeroData::GET(id);
    if (!hero) continue;
    bringsMail |= hero->Rank > 0 || hero->Tech > 0;
    dismiss(*hero);
  }
  if (bringsMail) UIDataManager::Instance()->messageCame();
  UserData::Instance()->IncResouce(RecordTypes::Place::Combination, AddResourceData().AddHero(made), "hero");
  UserRecord::Instance()->UpdateCombineCount(1, 0, 0);
  announceLessons();
}
