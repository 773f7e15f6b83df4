/*
 * Makes the reviews that rivals seem to have written: several for each hero, then one by each
 * writer about his own league line-up. A single Dice that starts from 0 is handed through all the
 * steps, so the same tables and rivals give the same list. Adding or moving a draw changes what
 * follows it. The reviews get their numbers later, from their order in this list.
 */
#include "server/community/rival_reviews.h"

#include <algorithm>

#include "core/base/id_list.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/stage_unit_script.h"
#include "server/account.h"
#include "server/dice.h"
#include "server/game_tables.h"

namespace {

constexpr std::size_t fewestOfAHero = 3;
constexpr int formations = 6;
constexpr int betterItem = 100;  // from an item's id to that of the same item in the next rank

BookReviews::CommentHeroInfo buildOf(int hero, int level, const GameTables& tables, Dice& dice) {
  std::vector<int> mods;
  for (const ModScript& mod : tables.mods)
    if (mod.Rank == thing::RARE || mod.Rank == thing::LEGENDARY) mods.push_back(mod.ID);
  // An item 1203 becomes 1303 or 1403. If the table lacks the one drawn, the hero keeps 1203, even
  // if the other exists.
  const int usual = tables.units.named(hero).default_item, better = usual + betterItem * dice.between(1, 2);
  const auto mod = [&] { return dice.oneOf(mods); };
  // Each call of mod() draws anew, so a hero may carry the same mod twice. Braces fix the order of
  // the draws from left to right.
  return {hero, level, level, tables.items.find(better) ? better : usual, mod(), mod(), mod(), mod(), mod()};
}

Review reviewOf(const Account& writer, const std::vector<int>& heroes, const std::vector<std::string>& words,
                const GameTables& tables, Dice& dice) {
  Review review;
  review.writer = writer.nickname;
  review.translations = words;
  review.written = engine::Date(2026, 6, 1) - std::chrono::hours(dice.between(0, 24 * 90));
  for (const int hero : heroes) review.heroes.push_back(buildOf(hero, writer.hero_info.front().r, tables, dice));
  review.rivalsFor = dice.between(0, 40);
  review.rivalsAgainst = dice.between(0, 6);
  return review;
}

}  // namespace

std::string usualChain(const std::vector<int>& heroes, const GameTables& tables) {
  std::vector<int> chain;
  for (const auto place : {Unit::CHAIN_KIND::FIRST, Unit::CHAIN_KIND::SECOND, Unit::CHAIN_KIND::FINISH}) {
    // The first hero in the list who fits a place takes it, and 0 marks a place that nobody fits.
    // Heroes 7, 8 and 9 of kinds SECOND, FIRST and SECOND give 8, 7, 0.
    const auto hero = std::ranges::find(heroes, place, [&](int id) { return tables.units.named(id).chain_kind; });
    chain.push_back(hero == heroes.end() ? 0 : *hero);
  }
  return joinIds(chain);
}

std::vector<Review> makeRivalReviews(const std::vector<Account>& rivals, const GameTables& tables) {
  std::vector<const Account*> writers;
  for (const Account& rival : rivals)
    if (rival.hero_info.front().r >= level::highest) writers.push_back(&rival);
  const auto &ofHeroes = tables.words.heroReviews, &ofLineups = tables.words.lineupReviews;
  if (ofHeroes.size() < fewestOfAHero || ofLineups.empty()) return {};

  Dice dice(0);
  std::vector<Review> reviews;
  // The first heroes in the table have the most reviews, as if the others had come later.
  for (std::size_t place = 0; place < tables.heroes.size(); ++place) {
    // Adding the place before the subtraction keeps the unsigned count from wrapping. With 20
    // texts, place 0 gets 20 reviews, place 5 gets 15, and places from 17 on get 3.
    const std::size_t count = std::max(fewestOfAHero + place, ofHeroes.size()) - place;
    // The count exceeds neither the writers nor the texts, so no writer or text comes up twice for
    // one hero. Without writers the loop, and its division by their number, is skipped.
    for (std::size_t i = 0; i < std::min(count, writers.size()); ++i)
      reviews.push_back(reviewOf(*writers[(3 * place + i) % writers.size()], {tables.heroes[place]},
                                 ofHeroes[(5 * place + i) % ofHeroes.size()], tables, dice));
  }
  for (std::size_t i = 0; i < writers.size(); ++i) {
    const std::vector<int>& team = writers[i]->lineup(lineup::LEAGUE);
    Review& review = reviews.emplace_back(reviewOf(*writers[i], team, ofLineups[i % ofLineups.size()], tables, dice));
    review.formation = dice.between(0, formations - 1);
    review.chain_attack = usualChain(team, tables);
  }
  return reviews;
}
