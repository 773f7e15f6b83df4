#include "server/account.h"

#include "core/base/capped_sum.h"
#include "data/player/feats.h"
#include "data/tables/item_script.h"
#include "data/tables/lesson_group.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_unit_script.h"
#include "rules/errors.h"
#include "rules/letters.h"
#include "server/calendar.h"
#include "server/contains.h"
#include "server/game_tables.h"
#include "server/refusal.h"

using namespace engine;

namespace {

void add(int& amount, int more) { amount = cappedSum(amount, more); }

// Adds the things, up to `most` copies of each. Further copies are lost, as in the client.
void add(std::vector<OwnedInfo>& owned, const std::vector<int>& ids, int most) {
  for (const int id : ids) {
    const auto held = std::ranges::find(owned, id, &OwnedInfo::i);
    if (held == owned.end())
      owned.push_back({id, 1});
    else
      held->c = std::min(held->c + 1, most);
  }
}

void take(int& amount, int price, Error lacking) {
  require(price <= amount, lacking);
  amount -= price;
}

void take(std::vector<OwnedInfo>& owned, const std::vector<int>& ids) {
  for (const int id : ids) {
    const auto held = std::ranges::find(owned, id, &OwnedInfo::i);
    require(held != owned.end(), Error::NotOwned);
    if (--held->c == 0) owned.erase(held);
  }
}

}  // namespace

void Account::gain(const Goods& goods, const GameTables& tables) {
  add(gold, goods.gold);
  add(chip, goods.chip);
  add(ball, goods.ball);
  add(ball_super, goods.ballSuper);
  add(mod_info, goods.mod, thing::mostCopies);
  add(item_info, goods.item, thing::mostCopies);
  add(spray_info, goods.spray, thing::mostCopies);
  for (const int id : goods.skin)
    if (!contains(skin_list, id)) skin_list.push_back(id);
  for (const int id : goods.banner) banners.try_emplace(id, Date::utcNow());
  for (const int id : goods.hero) {
    if (!findHero(id)) hero_info.push_back({.id = id, .i = tables.units.named(id).default_item});
    if (!contains(school_record_info.HeroCollection, id)) school_record_info.HeroCollection.push_back(id);
  }
}

void Account::pay(const Goods& price) {
  take(gold, price.gold, Error::NotEnoughGold);
  take(chip, price.chip, Error::NotEnoughChips);
  take(ball, price.ball, Error::NotEnoughBalls);
  take(ball_super, price.ballSuper, Error::NotEnoughSuperBalls);
  take(mod_info, price.mod);
  take(item_info, price.item);
  take(spray_info, price.spray);
}

void Account::send(RecordTypes::Place from, const Goods& gift, const std::string& subject,
                   const std::string& contents) {
  MessageData& message = mail.emplace_back();
  message.seq = ++mailsSent;
  message.kind = int(from);
  message.subject = subject;
  message.contents = contents;
  message.gold = gift.gold;
  message.chip = gift.chip;
  message.ball = gift.ball;
  message.ball_super = gift.ballSuper;
  // If the system's clock is behind now, the mail must not have expired once it is right again. After a clock that was
  // ahead, mail lasts longer for some visits.
  int lastVisit = day;
  for (const EarlierDay& visit : earlierDays) lastVisit = std::max(lastVisit, visit.day);
  const Date now = Date::utcNow();
  message.send_date = serverTime(now);
  message.delete_date = serverTime(std::max(now, Date::fromUnix(0) + std::chrono::days(lastVisit)) + letter::kept);
}

HeroInfo& Account::hero(int id) {
  HeroInfo* const owned = findHero(id);
  require(owned, Error::HeroNotOwned);
  return *owned;
}

std::vector<HeroInfo> Account::team(lineup::Kind kind) const {
  std::vector<HeroInfo> heroes;
  for (const int id : lineup(lineupInUse(kind)))
    if (const HeroInfo* const member = findHero(id)) heroes.push_back(*member);
  return heroes;
}

Account::Ids Account::skins(lineup::Kind kind) const {
  Ids worn;
  for (const int id : lineup(lineupInUse(kind))) worn.push_back(findHero(id) ? findHero(id)->skin : 0);
  return worn;
}

bool Account::hasCleared(const GameTables& tables, int id) const {
  const auto found = std::ranges::find(stage_info, id, &StageInfo::id);
  const StageDataScript* const row = tables.stages.find(id);
  return row && found != stage_info.end() && row->isComplete(found->stage_now);
}

Feats Account::feats(const GameTables& tables) const {
  Feats feats{record_info, school_record_info, exp, gold, chip, ball, contains(school_list, firstLesson)};
  for (const StageDataScript& stage : tables.stages)
    if (hasCleared(tables, stage.ID)) feats.stages.insert(stage.ID);
  for (std::size_t level = 1; level < feats.challenges.size(); ++level) feats.challenges[level] = stagesWon(int(level));
  for (const ModScript& mod : tables.mods) feats.mods.at(mod.Rank) += count(mod_info, mod.ID) > 0;
  for (const SprayScript& spray : tables.sprays) feats.sprays.at(spray.Rank) += count(spray_info, spray.ID) > 0;
  for (const SkinScript& skin : tables.skins) feats.skins.at(skin.Rank) += contains(skin_list, skin.ID);
  for (const ItemScript& item : tables.items) {
    if (count(item_info, item.ID) == 0) continue;
    ++feats.items.at(item.Rank);
    if (item.Rank != thing::LEGENDARY) continue;
    ++feats.legendaryItems[0];
    if (item.Grade > 0) ++feats.legendaryItems.at(std::size_t(item.Grade));
  }
  return feats;
}
