// Measures how many evenings a collector plays on after the chapter until every item, mod, spray, skin and hero was
// obtained once: from battles, boxes, offers and research, with the server's own chances. With DIARY set, prints when
// each thing came.
#include <map>
#include <set>

#include "bench.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/summon_script.h"
#include "engine/base/files.h"
#include "engine/data/packages.h"
#include "research/research_script.h"
#include "rules/combining.h"
#include "rules/drop_chances.h"
#include "rules/things.h"
#include "server/account.h"
#include "server/contains.h"
#include "server/dice.h"
#include "server/game_tables.h"
#include "server/rewards.h"

using namespace engine;

namespace {

// What a collector wins and opens in an evening. The challenges' level rises every `eveningsALevel` evenings, the grade
// of the raids every `eveningsAGrade`.
constexpr int challengesWon = 15, leagueWon = 3, raidsWon = 2, roundsHeld = 20, ballsOpened = 80;
constexpr int researchedGrade = 2;
constexpr int eveningsALevel = 4, eveningsAGrade = 7, highestGrade = 6, leaguePoints = 300;
constexpr int collectors = 20, patience = 1000;

using Things = std::map<std::string, int>;  // by name, the evening on which it was first obtained

class Collector {
 public:
  Collector(const GameTables& rules, int seed) : tables(rules), dice(std::uint64_t(seed)) {
    const auto list = [this](const char* kind, const auto& rows) {
      for (const auto& row : rows) things[nameOf(kind, row.ID)] = patience;
    };
    list("mod", tables.mods);
    list("item", tables.items);
    list("spray", tables.sprays);
    list("skin", tables.skins);
    for (const int hero : tables.heroes) things[nameOf("hero", hero)] = patience;
  }

  Things live() {
    while (++evening < patience && std::ranges::max(things | std::views::values) == patience) play();
    return things;
  }

 private:
  void play() {
    const int level = std::min(1 + evening / eveningsALevel, int(StageDataScript::CHALLENGE_MAX));
    const int goldBefore = account.gold;
    for (int i = 0; i < challengesWon; ++i) {
      const StageDataScript& stage = tables.stages[std::size_t(dice.between(1, int(tables.stages.size())) - 1)];
      take(rewards::stageBattle(luck, stage, level, true));
      if (firstWins.insert({stage.ID, level}).second) account.ball_super += rewards::superBallsOfFirstClear(level);
    }
    buyLegendarySkin();
    openSuperBalls();
    for (int i = 0; i < leagueWon; ++i) take(rewards::leagueBox(luck, leaguePoints));
    const int grade = std::min(2 + evening / eveningsAGrade, highestGrade);
    const SummonScript& boss = tables.summons[std::size_t(evening) % tables.summons.size()];
    for (int i = 0; i < raidsWon; ++i) take(rewards::summonBattle(luck, boss.id, grade, true));
    for (int round = 1; round <= roundsHeld; ++round) take(rewards::defenceRound(luck, round));
    for (int i = 0; i < ballsOpened; ++i) take(rewards::ball(luck));
    account.gold -= (account.gold - goldBefore) / 2;  // half of the evening's gold is spent on upgrading heroes
    if (research(evening / eveningsALevel))
      while (account.gold >= combinationGold) combineItems();
  }

  // Buys research goals. Only the required challenge and the price in gold are simulated; all other conditions and
  // costs are taken as met. Returns false while gold is saved for a goal.
  bool research(int challengeMastered) {
    for (const ResearchScript& goal : tables.research) {
      if (goal.ClearChallengeWorld > 100 + challengeMastered || researched.contains(goal.ID)) continue;
      if (goal.Gold > account.gold) return false;
      account.gold -= goal.Gold;
      researched.insert(goal.ID);
      take(goal.reward());
    }
    return true;
  }

  // Buys a legendary skin on its hero's day, with the super balls saved for it.
  void buyLegendarySkin() {
    for (const SkinScript& skin : tables.skins)
      if (isSavedFor(skin) && skin.HeroID == tables.heroes[std::size_t(evening) % tables.heroes.size()] &&
          account.ball_super >= thing::todaysPriceOfALegend) {
        account.ball_super -= thing::todaysPriceOfALegend;
        take(Goods().AddSkin(skin.ID));
      }
  }
  bool isSavedFor(const SkinScript& skin) const {
    return skin.Rank == UIDefine::LEGENDARY && skin.SpecialDrop == 0 && !contains(account.skin_list, skin.ID);
  }
  void openSuperBalls() {
    const bool saves = std::ranges::any_of(tables.skins, [this](const SkinScript& skin) { return isSavedFor(skin); });
    for (; account.ball_super > (saves ? thing::todaysPriceOfALegend : 0); --account.ball_super) {
      take(rewards::superBall(luck, account));
      account.open_ball_super = (account.open_ball_super + 1) % drop_chances::guaranteedHeroBall;
    }
  }

  // Combines four legendary items of the highest grade that has four. If none above `researchedGrade` has, uses that
  // grade, even if there are fewer.
  void combineItems() {
    account.gold -= combinationGold;
    std::map<int, std::vector<int>, std::greater<>> spare{{researchedGrade, {}}};
    for (const OwnedInfo& owned : account.item_info)
      if (const ItemScript& item = tables.items.named(owned.i); item.Rank == UIDefine::LEGENDARY)
        spare[item.Grade].insert(spare[item.Grade].end(), std::size_t(owned.c), item.ID);
    for (auto& [grade, ids] : spare) {
      if (int(ids.size()) < piecesToCombine && grade != researchedGrade) continue;
      ids.resize(std::min(ids.size(), std::size_t(piecesToCombine)));
      Goods pieces;
      pieces.item = ids;
      account.pay(pieces);
      std::vector<int> better;
      for (const ItemScript& item : tables.items)
        if (item.Rank == UIDefine::LEGENDARY && item.Grade == grade + 1) better.push_back(item.ID);
      return take(Goods().AddItem(dice.oneOf(better)));
    }
  }

  void take(const Goods& goods) {
    account.gain(goods, tables);
    const std::pair<const char*, const std::vector<int>&> kinds[] = {
        {"mod", goods.mod}, {"item", goods.item}, {"spray", goods.spray}, {"skin", goods.skin}, {"hero", goods.hero}};
    for (const auto& [kind, ids] : kinds)
      for (const int id : ids) {
        int& first = things[nameOf(kind, id)];
        first = std::min(first, evening);
      }
  }
  static std::string nameOf(const char* kind, int id) { return format("{0} {1}", kind, id); }

  const GameTables& tables;
  Dice dice;
  const rewards::Luck luck{tables, dice};
  Account account;
  Things things;
  std::set<std::pair<int, int>> firstWins;
  std::set<int> researched;
  int evening = 0;
};

}  // namespace

int main() {
  const GameTables tables(*folderSource((folders().content / "packages" / "tables").string()));
  std::map<std::string, double> sums;
  for (int seed = 1; seed <= collectors; ++seed)
    for (const auto& [thing, evening] : Collector(tables, seed).live()) sums[thing] += double(evening) / collectors;
  std::vector<std::pair<double, std::string>> order;
  for (const auto& [thing, evening] : sums) order.emplace_back(evening, thing);
  std::ranges::sort(order);
  if (std::getenv("DIARY"))
    for (const auto& [evening, thing] : order) std::fprintf(stderr, "evening %.0f: %s\n", evening, thing.c_str());
  bench::figure("collection.nine_tenths", order[order.size() * 9 / 10].first, "evenings", "<=20");
  bench::figure("collection.everything", order.back().first, "evenings", "<=60");
}
