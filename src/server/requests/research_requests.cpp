// The request that carries out a research.
#include "research/research_requests.h"
#include "data/player/feats.h"
#include "data/tables/skin_script.h"
#include "research/research_script.h"
#include "rules/things.h"
#include "server/account.h"
#include "server/contains.h"
#include "server/game_server.h"
#include "server/requests.h"

using Call = GameServer::Call;

namespace {

void requireUseOfReward(const Account& account, const ResearchScript& goal, const GameTables& tables) {
  switch (goal.Kind) {
    case ResearchScript::MOD:
      return require(Account::count(account.mod_info, goal.Reward) < thing::mostCopies, Error::NoRoom);
    case ResearchScript::ITEM:
      return require(Account::count(account.item_info, goal.Reward) < thing::mostCopies, Error::NoRoom);
    case ResearchScript::HERO: return require(!account.findHero(goal.Reward), Error::HeroOwned);
    case ResearchScript::SKIN:
      require(account.findHero(tables.skins.named(goal.Reward).HeroID), Error::HeroNotOwned);
      return require(!contains(account.skin_list, goal.Reward), Error::AlreadyTaken);
    default: return;
  }
}

void completeResearch(const Call& call, ResearchReward& reply) {
  Account& account = call.account();
  const ResearchScript& goal = call.game.tables.research.named(call.number("research_id"));
  const bool isMod = goal.Kind == ResearchScript::MOD, isItem = goal.Kind == ResearchScript::ITEM;
  const bool isDone = contains(account.research_list, goal.ID);
  require(!isDone || isMod || isItem, Error::AlreadyTaken);
  require(areReached(goal.progress(account.feats(call.game.tables))), Error::NotReached);
  requireUseOfReward(account, goal, call.game.tables);

  account.pay(goal.price());
  account.gain(goal.reward(), call.game.tables);
  if (!isDone) account.research_list.push_back(goal.ID);
  account.school_record_info.ModResearchCount += isMod;
  account.school_record_info.ItemResearchCount += isItem;
  reply.research_id = goal.ID;
}

}  // namespace

void registerResearchRequests(GameServer& game) { game.answer<ResearchReward>(completeResearch); }
