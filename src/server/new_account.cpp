// How every player begins.
#include "data/player/hero_data.h"
#include "server/account.h"
#include "server/game_tables.h"

namespace {

constexpr int firstBanner = 999;
constexpr int firstGold = 4000, firstChips = 30, firstBalls = 5, firstSuperBalls = 1;

}  // namespace

Account newAccount(const std::string& nickname, const GameTables& tables) {
  Account account;
  account.nickname = nickname;
  account.created = engine::Date::utcNow();
  account.banner = firstBanner;
  account.banners[firstBanner] = account.created;
  for (const ResearchScript& goal : tables.research)  // its row is the way back to it
    if (goal.Kind == ResearchScript::BANNER && goal.Reward == firstBanner) account.research_list.push_back(goal.ID);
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

  account.tutorial.play_tutorial = {int(TutorialScript::SORT::FIRST_LOGIN)};
  return account;
}
