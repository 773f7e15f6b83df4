// Requests about balls and today's hero.
#include "shop/shop_requests.h"
#include "core/base/id_list.h"
#include "data/tables/skin_script.h"
#include "rules/drop_chances.h"
#include "rules/errors.h"
#include "server/account.h"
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
    account.gain(Goods().AddHero(reply.hero_id = hero), tables);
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

}  // namespace

void registerShopRequests(GameServer& game) {
  game.answer<BallOpen>(openBall);
  game.answer<TodayHeroPurchase>(sellTodaysHero);
}
