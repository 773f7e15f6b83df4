// Requests about balls, today's hero, research and banners.
#include "shop/shop_requests.h"
#include "core/base/id_list.h"
#include "data/player/feats.h"
#include "data/tables/skin_script.h"
#include "lobby/lobby_requests.h"
#include "research/research_requests.h"
#include "research/research_script.h"
#include "rewards/banner_script.h"
#include "rules/drop_chances.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/banner_card.h"
#include "server/battles.h"
#include "server/calendar.h"
#include "server/contains.h"
#include "server/requests.h"

using Call = GameServer::Call;

namespace {

void openBall(const Call& call, BallOpen& reply) {
  Account& account = call.account();
  reply.is_super = call.number("super") != 0;
  account.pay(reply.is_super ? Goods().AddBallSuper(1) : Goods().AddBall(1));
  const Goods goods = reply.is_super ? rewards::superBall(luckOf(call), account) : rewards::ball(luckOf(call));
  account.gain(goods, call.game.tables);
  ++(reply.is_super ? account.school_record_info.BallSuperOpen : account.school_record_info.BallOpen);
  // Counts the super balls up to the one that surely holds a hero. Each hero from a super ball restarts the count.
  if (reply.is_super)
    account.open_ball_super = goods.hero.empty() ? (account.open_ball_super + 1) % drop_chances::guaranteedHeroBall : 0;

  reply.open_ball_super = account.open_ball_super;
  reply.ball = account.ball;
  reply.ball_super = account.ball_super;
  reply.r_gold = goods.gold;
  reply.r_chip_1 = goods.chip;
  reply.r_spray_id = firstOf(goods.spray);
  reply.r_mod_id_1 = firstOf(goods.mod);
  reply.r_item_id_1 = firstOf(goods.item);
  reply.r_skin_id = firstOf(goods.skin);
  reply.r_hero_id = firstOf(goods.hero);
}

// Sells the hero, unless the player owns it, and those of its skins that the request names.
void sellTodaysHero(const Call& call, TodayHeroPurchase& reply) {
  Account& account = call.account();
  const GameTables& tables = call.game.tables;
  const int hero = call.number("hero_id");
  require(hero == heroOnSale(account, tables), Error::OfferOver);
  const std::optional<std::vector<int>> skins = splitIds(call.text("skin_id"));
  require(skins.has_value(), Error::BadRequest);
  require(!account.findHero(hero) || !skins->empty(), Error::AlreadyTaken);

  if (!account.findHero(hero)) {
    account.pay(Goods().AddBallSuper(thing::todaysPrice));
    account.gain(heroAsGoods(reply.hero_id = hero), tables);
  }
  for (const int id : *skins) {
    const SkinScript& skin = tables.skins.named(id);
    require(skin.HeroID == hero && skin.SpecialDrop == 0, Error::BadRequest);
    require(!contains(account.skin_list, id), Error::AlreadyTaken);
    const bool legendary = skin.Rank == thing::LEGENDARY;
    account.pay(Goods().AddBallSuper(legendary ? thing::todaysPriceOfALegend : thing::todaysPrice));
    account.gain(Goods().AddSkin(id), tables);
  }
  reply.skin_id = joinIds(*skins);
  reply.ball_super = account.ball_super;
}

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

void changeBanner(const Call& call, BannerChange& reply) {
  Account& account = call.account();
  reply.banner_id = account.banner = call.number("banner_id");
  require(account.banners.contains(account.banner), Error::NotOwned);
}

void tellCard(const Call& call, BannerInfo& reply) {
  call.account();  // refuses callers who haven't logged in
  const Account* const player = call.game.findPlayer(call.text("nickname"));
  require(player, Error::UnknownPlayer);
  reply.banner = bannerCard(call.game, *player, player->banner);
}

void tellCardWithBanner(const Call& call, BannerIdInfo& reply) {
  reply.banner = bannerCard(call.game, call.account(), call.game.tables.banners.named(call.number("banner_id")).ID);
}

}  // namespace

void registerShopRequests(GameServer& game) {
  game.answer<BallOpen>(openBall);
  game.answer<TodayHeroPurchase>(sellTodaysHero);
  game.answer<ResearchReward>(completeResearch);
  game.answer<BannerChange>(changeBanner);
  game.answer<BannerInfo>(tellCard);
  game.answer<BannerIdInfo>(tellCardWithBanner);
}
