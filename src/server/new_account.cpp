// The account of a new player. The heroes to choose from are in tables/tutorial.csv.
#include "data/tables/stage_data_script.h"
#include "data/tables/summon_script.h"
#include "research/research_script.h"
#include "rules/exploration.h"
#include "server/account.h"
#include "server/game_tables.h"

namespace {

constexpr int firstGold = 4000, firstChips = 30, firstBalls = 5, firstSuperBalls = 1;

}  // namespace

Account newAccount(const std::string& nickname, const GameTables& tables) {
  Account account;
  account.nickname = nickname;
  account.created = engine::Date::utcNow();
  account.banner = thing::firstBanner;
  account.banners[thing::firstBanner] = account.created;
  // The first banner's goal counts as done: this lets players choose that banner again on the research page.
  for (const ResearchScript& goal : tables.research)
    if (goal.Kind == ResearchScript::BANNER && goal.Reward == thing::firstBanner)
      account.research_list.push_back(goal.ID);
  account.gain(Goods().AddGold(firstGold).AddChip(firstChips).AddBall(firstBalls).AddBallSuper(firstSuperBalls),
               tables);
  account.option.push = {"off", "on", "on", "on"};
  for (const StageDataScript& stage : tables.stages) account.stage(stage.ID);
  account.record_info.SummonID = tables.summons.front().id;

  for (int kind = 0; kind < lineup::MAX; ++kind) account.lineup(lineup::Kind(kind)).resize(lineup::members);
  account.l_formation.resize(lineup::MAX);
  account.l_chain_attack.resize(lineup::MAX, lineup::noChainAttack);
  account.hero_work_info.exploration_hero.resize(exploration::mostHeroes);
  account.hero_work_info.exploration_hour.resize(exploration::mostHeroes);
  account.hero_work_info.exploration_time.resize(exploration::mostHeroes, "0");

  account.tutorial.play_tutorial = {int(TutorialScript::SORT::FIRST_LOGIN)};
  return account;
}
