#include "server/rivals.h"

#include "server/game_tables.h"

namespace {

struct Rival {
  const char* nickname;
  int points;  // in the league
  int level;   // rank and tech of its heroes
  int exp;
};
constexpr Rival rivals[] = {
    {"Doodle", 0, 1, 4},         {"Scribble", 10, 2, 12},      {"Dogear", 25, 4, 20},       {"Margin", 45, 7, 35},
    {"Footnote", 70, 11, 60},    {"Pilcrow", 100, 16, 120},    {"Ampersand", 140, 22, 260}, {"Vellum", 200, 30, 520},
    {"Ligature", 300, 40, 1100}, {"Watermark", 480, 50, 2400}, {"Colophon", 720, 62, 3800}, {"Folio", 1050, 75, 6400},
};

// Every fifth hero, from another one on for each rival.
void giveTeam(Account& account, std::size_t first, int level, const GameTables& tables) {
  Goods team;
  for (std::size_t i = 0; i < LineupManager::MEMBEM_MAX; ++i)
    team.hero.push_back(tables.heroes.at((first + 5 * i) % tables.heroes.size()));
  account.hero_info.clear();
  account.gain(team, tables);
  for (HeroInfo& hero : account.hero_info) hero.r = hero.t = level;
  for (int kind = 0; kind < LineupManager::MAX; ++kind) account.lineup(LineupManager::KIND(kind)) = team.hero;
}

}  // namespace

std::vector<Account> makeRivals(const GameTables& tables) {
  std::vector<Account> all;
  for (const Rival& rival : rivals) {
    Account account = newAccount(rival.nickname, tables);
    account.exp = rival.exp;
    account.league.points = rival.points;
    giveTeam(account, all.size(), rival.level, tables);
    all.push_back(std::move(account));
  }
  return all;
}
