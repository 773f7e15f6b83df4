// Requests that split mods, items and sprays into chips, or combine four mods, items or heroes into one.
#include "heroes/combine/combine_requests.h"
#include "core/base/id_list.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/spray_script.h"
#include "heroes/hero/hero_upgrade_script.h"
#include "research/research_script.h"
#include "rules/combining.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/contains.h"
#include "server/game_server.h"
#include "server/letters.h"
#include "server/requests.h"

using Call = GameServer::Call;

namespace {

using Thing = thing::Kind;
using Ids = std::vector<int>;

// For a kind of thing: its table, its lists in Goods and in the account, and the counters of how many were split.
template <class Script>
struct ThingFields {
  Thing kind;
  Rows<Script> GameTables::* rows;
  Ids Goods::* goods;
  std::vector<OwnedInfo> PlayerState::* owned;
  std::array<int SchoolInfo::*, thing::SUPER> splitCounts;  // by rank
};
constexpr ThingFields<SprayScript> sprays{Thing::Spray,
                                          &GameTables::sprays,
                                          &Goods::spray,
                                          &PlayerState::spray_info,
                                          {&SchoolInfo::NormalSpraySplitCount, &SchoolInfo::RareSpraySplitCount}};
constexpr ThingFields<ModScript> mods{
    Thing::Mod,
    &GameTables::mods,
    &Goods::mod,
    &PlayerState::mod_info,
    {&SchoolInfo::NormalModSplitCount, &SchoolInfo::RareModSplitCount, &SchoolInfo::LegendaryModSplitCount}};
constexpr ThingFields<ItemScript> items{Thing::Item,
                                        &GameTables::items,
                                        &Goods::item,
                                        &PlayerState::item_info,
                                        {&SchoolInfo::NormalItemSplitCount, &SchoolInfo::RareItemSplitCount}};

Ids numbersIn(const Call& call, const char* field) { return splitIds(call.text(field)).value_or(Ids()); }

template <class Reply, class Script>
void split(const Call& call, Reply& reply, const ThingFields<Script>& shelf) {
  const Ids ids = numbersIn(call, Reply::idField), counts = numbersIn(call, "count");
  require(!ids.empty() && ids.size() == counts.size(), Error::BadRequest);
  Account& account = call.account();
  for (std::size_t i = 0; i < ids.size(); ++i) {
    const thing::Rank rank = (call.game.tables.*shelf.rows).named(ids[i]).Rank;
    require(rank < firstUnsplitRank(shelf.kind), Error::BadRequest);
    require(counts[i] > 0 && counts[i] <= thing::mostCopies, Error::BadRequest);
    Goods pieces;
    (pieces.*shelf.goods).assign(std::size_t(counts[i]), ids[i]);
    account.pay(pieces);
    account.school_record_info.*shelf.splitCounts.at(rank) += counts[i];
    reply.r_chip += chipsFor(shelf.kind, rank) * counts[i];
    reply.list.push_back({ids[i], counts[i]});
  }
  account.gain(Goods().AddChip(reply.r_chip), call.game.tables);
}

// Returns the four ids in the request, and takes the price in gold.
template <class Reply>
Ids fourPieces(const Call& call, Reply& reply) {
  const Ids ids = numbersIn(call, Reply::idField);
  require(ids.size() == piecesToCombine, Error::BadRequest);
  reply.c_gold = combinationGold;
  call.account().pay(Goods().AddGold(reply.c_gold));
  return ids;
}

// Exchanges the four things for a random one whose rank is too high to be split; if possible, one for which `isWished`
// is true. Refuses if the player has no room for any of these.
template <class Reply, class Script, class Wish>
void mix(const Call& call, Reply& reply, const ThingFields<Script>& shelf, const Ids& ids, const Wish& isWished) {
  const Rows<Script>& rows = call.game.tables.*shelf.rows;
  const auto isFine = [&shelf](const Script& row) { return row.Rank >= firstUnsplitRank(shelf.kind); };
  for (const int id : std::set(ids.begin(), ids.end())) {
    require(isFine(rows.named(id)), Error::BadRequest);
    reply.list.push_back({id, int(std::ranges::count(ids, id))});
  }
  Account& account = call.account();
  Goods given, made;
  given.*shelf.goods = ids;
  account.pay(given);  // makes room

  Ids fine, wished;
  for (const Script& row : rows) {
    if (isFine(row)) fine.push_back(row.ID);
    if (isFine(row) && isWished(row)) wished.push_back(row.ID);
  }
  Ids& choice = wished.empty() ? fine : wished;
  std::erase_if(choice, [&](int id) { return Account::count(account.*shelf.owned, id) >= thing::mostCopies; });
  require(!choice.empty(), Error::NoRoom);
  reply.made = call.game.dice.oneOf(choice);
  reply.count = 1;
  made.*shelf.goods = {reply.made};
  account.gain(made, call.game.tables);
}

void mixMods(const Call& call, ModMix& reply) {
  const Ids ids = fourPieces(call, reply);
  mix(call, reply, mods, ids, [&ids](const ModScript& mod) { return !contains(ids, mod.ID); });
  ++call.account().school_record_info.ModCombineCount;
}

// The new item's grade is one above the lowest of the four, unless that is the highest grade.
void mixItems(const Call& call, ItemMix& reply) {
  const Rows<ItemScript>& rows = call.game.tables.items;
  const Ids ids = fourPieces(call, reply);
  const int highest = std::ranges::max(rows, {}, &ItemScript::Grade).Grade;
  int grade = highest;
  for (const int id : ids) grade = std::min(grade, rows.named(id).Grade + 1);
  mix(call, reply, items, ids, [grade](const ItemScript& item) { return item.Grade == grade; });
  ++call.account().school_record_info.ItemCombineCount;
}

bool isResearched(const GameTables& tables, int hero) {
  return std::ranges::any_of(tables.research, [hero](const ResearchScript& goal) {
    return goal.Kind == ResearchScript::HERO && goal.Reward == hero;
  });
}

// Returns what the hero's levels have cost, without failed overclocks.
Goods spentOn(const HeroInfo& hero, const Rows<HeroUpgradeScript>& steps) {
  Goods spent;
  for (int level = 0; level < hero.r; ++level) spent.AddGold(steps[std::size_t(level)].Gold);
  for (int level = 0; level < hero.t; ++level) spent.AddChip(steps[std::size_t(level)].Chip);
  return spent;
}

void dismiss(Account& account, const GameTables& tables, int hero) {
  require(account.findHero(hero), Error::HeroNotOwned);
  require(!account.isExploring(hero), Error::HeroBusy);
  for (int kind = 0; kind < lineup::MAX; ++kind)
    require(!contains(account.lineup(lineup::Kind(kind)), hero), Error::HeroBusy);
  require(!isResearched(tables, hero), Error::BadRequest);
  std::erase_if(account.hero_info, [hero](const HeroInfo& info) { return info.id == hero; });
}

// Exchanges four heroes for one that the player lacks, if possible one that isn't a research reward. A player who owns
// all heroes gets one of the four back, at its first levels. What the levels of the four have cost is refunded by mail.
void mixHeroes(const Call& call, HeroMix& reply) {
  Account& account = call.account();
  const GameTables& tables = call.game.tables;
  Ids missing = tables.heroes;
  std::erase_if(missing, [&account](int id) { return account.findHero(id); });
  Ids wished = missing;
  std::erase_if(wished, [&tables](int id) { return isResearched(tables, id); });
  reply.list = fourPieces(call, reply);
  Goods spent;
  for (const int id : reply.list) {
    const Goods each = spentOn(account.hero(id), tables.upgrades);
    spent.AddGold(each.gold).AddChip(each.chip);
    dismiss(account, tables, id);
  }
  reply.made = call.game.dice.oneOf(!wished.empty() ? wished : !missing.empty() ? missing : reply.list);
  account.gain(Goods().AddHero(reply.made), tables);
  if (spent.gold + spent.chip > 0)
    sendLetter(account, tables, inLanguageOf(account, tables.words.heroesLeft.title),
               inLanguageOf(account, tables.words.heroesLeft.content), spent);
  ++account.school_record_info.HeroCombineCount;
}

}  // namespace

void registerCombinationRequests(GameServer& game) {
  game.answer<SprayToChip>([](const Call& call, SprayToChip& reply) { split(call, reply, sprays); });
  game.answer<ModToChip>([](const Call& call, ModToChip& reply) { split(call, reply, mods); });
  game.answer<ItemToChip>([](const Call& call, ItemToChip& reply) { split(call, reply, items); });
  game.answer<ModMix>(mixMods);
  game.answer<ItemMix>(mixItems);
  game.answer<HeroMix>(mixHeroes);
}
