// How every player begins.
#include "data/player/hero_data.h"
#include "server/account.h"
#include "server/game_tables.h"
#include "shop/research/research_script.h"

namespace {

constexpr int firstBanner = 999;
constexpr int firstGold = 3000, firstChips = 30, firstBalls = 5, firstSuperBalls = 1;
// Of all three races, and enough to choose from.
const std::vector<int> firstHeroes{1, 2, 3, 5, 7, 8, 9, 10};
// From the front: two who hold the line, a fencer, an archer and a healer. They can make a chain attack.
const std::vector<int> firstLineup{1, 7, 9, 2, 5};
constexpr int firstRank = 3, firstTech = 1;

// The client has no tutorial yet in which to choose a first hero, so a new player is as one who has been through all
// of them. Once it has, an account begins with `tutorial.play_tutorial = {1}` in place of this.
void skipTutorials(Account& account, const GameTables& tables) {
  for (const TutorialScript& step : tables.tutorial)
    if (!holds(account.tutorial.complete_tutorial, step.sort)) account.tutorial.complete_tutorial.push_back(step.sort);

  Goods heroes;
  heroes.hero = firstHeroes;
  account.gain(heroes, tables);
  for (HeroInfo& hero : account.hero_info) hero.r = firstRank, hero.t = firstTech;
  for (int kind = 0; kind < LineupManager::MAX; ++kind) account.lineup(LineupManager::KIND(kind)) = firstLineup;
  for (const ResearchScript& goal : tables.research)
    if (goal.Kind == ResearchScript::HERO && holds(firstHeroes, goal.Reward)) account.research_list.push_back(goal.ID);
}

}  // namespace

Account newAccount(const std::string& nickname, const GameTables& tables) {
  Account account;
  account.nickname = nickname;
  account.created = engine::Date::utcNow();
  account.banner = firstBanner;
  account.banners[firstBanner] = account.created;
  account.gain(Goods().AddGold(firstGold).AddChip(firstChips).AddBall(firstBalls).AddBallSuper(firstSuperBalls),
               tables);
  account.option.push = {"off", "on", "on", "on"};
  for (const StageDataScript& stage : tables.stages) account.stage(stage.ID);
  account.record_info.SummonID = tables.summons.front().id;

  for (int kind = 0; kind < LineupManager::MAX; ++kind)
    account.lineup(LineupManager::KIND(kind)).resize(LineupManager::MEMBEM_MAX);
  account.l_formation.resize(LineupManager::MAX);
  account.l_chain_attack.resize(LineupManager::MAX, LineupManager::noChainAttack);
  account.hero_work_info.exploration_hero.resize(HeroData::EXPLORATION_MAX);
  account.hero_work_info.exploration_hour.resize(HeroData::EXPLORATION_MAX);
  account.hero_work_info.exploration_time.resize(HeroData::EXPLORATION_MAX, "0");

  skipTutorials(account, tables);
  return account;
}
