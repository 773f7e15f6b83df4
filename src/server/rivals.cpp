#include "server/rivals.h"

#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/bytes.h"
#include "rewards/banner_script.h"
#include "rules/grades.h"
#include "rules/levels.h"
#include "server/account.h"
#include "server/dice.h"
#include "server/game_tables.h"
#include "server/league.h"

namespace {

struct Rival {
  std::string nickname;
  int points;  // points in the league
  int level;   // rank and tech of its heroes
  int exp;
};
const Rival house[rivalsInFirstClan] = {
    {"Doodle", 0, 1, 4},          {"Scribble", 10, 2, 12},     {"Dogear", 25, 4, 20},
    {"Margin", 45, 7, 35},        {"Footnote", 70, 11, 60},    {"Pilcrow", 100, 16, 120},
    {"Ampersand", 140, 22, 260},  {"Vellum", 200, 30, 520},    {"Ligature", 300, 40, 1100},
    {"Watermark", 480, 55, 2400}, {"Colophon", 720, 75, 3800}, {"Incunable", 1050, 100, 6400},
};

// The names of the other rivals, each made of one word of either list.
constexpr const char* traits[] = {"Inky", "Sleepy", "Brave", "Dusty", "Paper", "Merry", "Quiet", "Gilded", "Little"};
constexpr const char* beasts[] = {"Owl",   "Fox",   "Moth", "Crane",  "Otter", "Hare",
                                  "Raven", "Mouse", "Lynx", "Badger", "Wren",  "Newt"};
constexpr int crowd = int(std::size(traits) * std::size(beasts));
constexpr int levelsForAFormation = 15;
// The levels from which rivals have rare and legendary equipment, as players do.
constexpr int rareFrom = 14, legendaryItemsFrom = 60, legendaryModsFrom = 50;
constexpr int usualScore = 62'000;  // score of a victory at the lowest difficulty

// Returns one of the other rivals, from the weakest on. Their values are spread evenly between those of `house`.
Rival oneOfTheCrowd(int index) {
  const int steps = int(std::size(house)) - 1, way = (index + 1) * steps, whole = crowd + 1;
  const Rival &below = house[way / whole], &above = house[way / whole + 1];
  const auto between = [&](int Rival::* value) {
    return below.*value + (above.*value - below.*value) * (way % whole) / whole;
  };
  const int name = index * 37 % crowd;  // so that neighbours in the rankings don't begin with the same word
  return {std::string(traits[name / int(std::size(beasts))]) + beasts[name % int(std::size(beasts))],
          between(&Rival::points), between(&Rival::level), between(&Rival::exp)};
}

// Sets the best scores that heroes of that level reach.
void giveScores(Account& account, int level, const GameTables& tables) {
  Dice dice(engine::crc32(account.nickname));
  const auto enter = [&](const std::string& ranking, int difficulty) {
    account.bestScores[ranking] = difficulty * (usualScore + 100 * level + dice.between(-6000, 6000));
  };
  const int round = account.record_info.TotalDefenceRound = 1 + 2 * level / 3;
  enter("defence", round);
  enter("summon", std::min(1 + level / 15, highestSummonGrade));
  enter("league", 1 + leagueGrade(account.league.points));
  for (const StageDataScript& stage : tables.stages)
    if (level > 2 * stage.ID)
      enter("challenge " + std::to_string(stage.ID),
            std::min(2 + (level - 2 * stage.ID) / 10, 1 + StageDataScript::CHALLENGE_MAX));
}

// Sets the figures that banners show. From level 10 on, the rival also gets one of the banners, and has been first in
// the league for a week.
void giveBanner(Account& account, std::size_t turn, int level, const GameTables& tables) {
  account.record_info.TotalDefence = 7 * level;
  account.school_record_info.LeagueBoxOpen = 4 * level;
  if (level < 10) return;
  account.banner = tables.banners[turn % tables.banners.size()].ID;
  const engine::Date since = engine::Date(2026, 1, 1) - std::chrono::days(level);
  account.banners[account.banner] = since;
  crownLeader(account, since);
}

// Sets the last login, which is at most a day ago.
void giveVisits(Account& account) {
  account.lastLogin = account.created - std::chrono::minutes(engine::crc32(account.nickname) % (24 * 60));
}

// Gives the rival five heroes: every fifth one from `first` on. Melee heroes with many hit points get the first slots.
void giveTeam(Account& account, std::size_t first, int level, const GameTables& tables) {
  Goods team;
  for (std::size_t i = 0; i < lineup::members; ++i)
    team.hero.push_back(tables.heroes.at((first + 5 * i) % tables.heroes.size()));
  std::ranges::sort(team.hero, std::greater(), [&](int id) {
    const StageUnitScript& hero = tables.units.named(id);
    return std::pair(hero.IsMelee(), hero.hero_hp);
  });
  account.hero_info.clear();
  account.gain(team, tables);
  for (HeroInfo& hero : account.hero_info) hero.r = hero.t = level;
  for (int kind = 0; kind < lineup::MAX; ++kind) account.lineup(lineup::Kind(kind)) = team.hero;
}

thing::Rank usualRank(int level, int legendaryFrom) {
  return level < rareFrom ? thing::NONE : level < legendaryFrom ? thing::RARE : thing::LEGENDARY;
}

// Equips the heroes with what players have at that level, with a mod in each open slot. Some also get a skin or a
// spray.
void giveOutfit(Account& account, int level, const GameTables& tables) {
  Dice dice(engine::crc32(account.nickname));
  std::vector<int> mods;
  for (const ModScript& mod : tables.mods)
    if (mod.Rank == usualRank(level, legendaryModsFrom)) mods.push_back(mod.ID);
  for (HeroInfo& hero : account.hero_info) {
    int* const slots[] = {&hero.m0, &hero.m1, &hero.m2, &hero.m3, &hero.m4};
    const int first = dice.between(0, int(mods.size()) - 1);
    for (int slot = 0; slot < level::modSlots && level::isModSlotOpen(slot, level); ++slot)
      *slots[slot] = mods[std::size_t(first + slot) % mods.size()];
    const int kind = tables.items.named(hero.i).KindID;
    for (const ItemScript& item : tables.items)
      if (item.KindID == kind && item.Rank == usualRank(level, legendaryItemsFrom)) hero.i = item.ID;
    for (const SkinScript& skin : tables.skins)
      if (skin.HeroID == hero.id && dice.chance(level)) hero.skin = skin.ID;
    if (dice.chance(level / 2)) hero.spray = tables.sprays[std::size_t(hero.id) % tables.sprays.size()].ID;
  }
  std::ranges::fill(account.l_formation, dice.between(0, std::min(level / levelsForAFormation, 5)));
}

}  // namespace

std::vector<Account> makeRivals(const GameTables& tables) {
  std::vector<Rival> rivals(std::begin(house), std::end(house));
  for (int index = 0; index < crowd; ++index) rivals.push_back(oneOfTheCrowd(index));

  std::vector<Account> all;
  for (const Rival& rival : rivals) {
    Account account = newAccount(rival.nickname, tables);
    account.exp = rival.exp;
    account.league.points = rival.points;
    giveVisits(account);
    giveTeam(account, all.size(), rival.level, tables);
    giveOutfit(account, rival.level, tables);
    giveScores(account, rival.level, tables);
    giveBanner(account, all.size(), rival.level, tables);
    all.push_back(std::move(account));
  }
  return all;
}
