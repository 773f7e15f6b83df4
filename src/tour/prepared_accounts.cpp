#include "tour/prepared_accounts.h"

#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_data_script.h"
#include "research/research_script.h"
#include "server/account.h"
#include "server/contains.h"
#include "server/game_server.h"

Preparation::Preparation(std::function<void(PlayerState&)> step) {
  if (step) steps_.push_back([step = std::move(step)](Account& account, const GameTables&) { step(account); });
}

void Preparation::applyAt(GameServer& game, const std::string& nickname) const {
  game.database.transact([&] {  // the server's thread may be running
    const Account* const stored = game.accounts.find(nickname);
    Account account = stored ? *stored : game.createAccount(nickname);
    (stored ? *this : prepared::regular() + *this).applyTo(account, game.tables);
    game.accounts.save(nickname, account);
  });
}

namespace prepared {

namespace {

// Heroes of all three races, more than a line-up needs.
const std::vector<int> regularHeroes{1, 2, 3, 5, 7, 8, 9, 10};
// By slot: three melee heroes, an archer and a healer. They can make a chain attack.
const std::vector<int> regularLineup{1, 7, 9, 2, 5};
constexpr int regularRank = 3, regularTech = 1;

constexpr int muchGold = 1'000'000, manyChips = 10'000, manyBalls = 100;

// Adds the heroes, and marks the research goals that bring them as done.
void addHeroes(Account& account, const std::vector<int>& ids, const GameTables& tables) {
  Goods goods;
  goods.hero = ids;
  account.gain(goods, tables);
  for (const ResearchScript& goal : tables.research)
    if (goal.Kind == ResearchScript::HERO && contains(ids, goal.Reward) && !contains(account.research_list, goal.ID))
      account.research_list.push_back(goal.ID);
}

}  // namespace

Preparation regular() {
  const auto hasReviewed = [](Account& account) { account.app_review = "ENABLE"; };
  return tutorialsDone() + heroes(regularHeroes) + heroesAt(regularRank, regularTech) + lineup(regularLineup) +
         hasReviewed;
}

Preparation newcomer() {
  return [](Account& account, const GameTables& tables) { account = newAccount(account.nickname, tables); };
}

Preparation tutorialsDone() {
  return [](Account& account, const GameTables& tables) {
    account.tutorial.play_tutorial.clear();
    for (const TutorialScript& step : tables.tutorial)
      if (!account.tutorial.isTutorialSort(step.sort)) account.tutorial.complete_tutorial.push_back(step.sort);
  };
}

Preparation tutorialsUnseen(std::vector<TutorialScript::SORT> tutorials) {
  return [=](Account& account) {
    for (const TutorialScript::SORT tutorial : tutorials) std::erase(account.tutorial.complete_tutorial, tutorial);
  };
}

Preparation heroes(std::vector<int> ids) {
  return [=](Account& account, const GameTables& tables) { addHeroes(account, ids, tables); };
}

Preparation allHeroes() {
  return [](Account& account, const GameTables& tables) { addHeroes(account, tables.heroes, tables); };
}

Preparation heroesAt(int rank, int tech) {
  return [=](Account& account) {
    for (HeroInfo& hero : account.hero_info) hero.r = rank, hero.t = tech;
  };
}

Preparation lineup(std::vector<int> ids) {
  ids.resize(lineup::members);
  return [=](Account& account) {
    for (int kind = 0; kind <= lineup::CONQUEST; ++kind) account.lineup(lineup::Kind(kind)) = ids;
  };
}

Preparation stagesCompleted(int last) {
  return [=](Account& account, const GameTables& tables) {
    for (const StageDataScript& stage : tables.stages)
      if (stage.ID <= last) account.stage(stage.ID).stage_now = stage.progressAt(0);
  };
}

Preparation owning(Goods goods) {
  return [=](Account& account, const GameTables& tables) { account.gain(goods, tables); };
}

Preparation rich() {
  return owning(Goods().AddGold(muchGold).AddChip(manyChips).AddBall(manyBalls).AddBallSuper(manyBalls));
}

Preparation stocked(int copies) {
  return [=](Account& account, const GameTables& tables) {
    Goods oneOfEach;
    for (const ItemScript& item : tables.items) oneOfEach.item.push_back(item.ID);
    for (const ModScript& mod : tables.mods) oneOfEach.mod.push_back(mod.ID);
    for (const SprayScript& spray : tables.sprays) oneOfEach.spray.push_back(spray.ID);
    for (int i = 0; i < copies; ++i) account.gain(oneOfEach, tables);
  };
}

}  // namespace prepared
