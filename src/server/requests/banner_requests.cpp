// Requests about players' banners.
#include "lobby/lobby_requests.h"
#include "rewards/banner_script.h"
#include "server/account.h"
#include "server/banner_card.h"
#include "server/game_server.h"
#include "server/requests.h"

using Call = GameServer::Call;

namespace {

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

void registerBannerRequests(GameServer& game) {
  game.answer<BannerChange>(changeBanner);
  game.answer<BannerInfo>(tellCard);
  game.answer<BannerIdInfo>(tellCardWithBanner);
}
