// Requests about the weekly and monthly rankings and their rewards.
#include "core/base/id_list.h"
#include "rewards/weekly/weekly_reward_requests.h"
#include "rewards/weekly/weekly_reward_script.h"
#include "rules/errors.h"
#include "rules/rankings.h"
#include "server/account.h"
#include "server/banner_card.h"
#include "server/community/community_requests.h"
#include "server/community/socket_server.h"
#include "server/game_server.h"
#include "server/seasons.h"

using Call = GameServer::Call;

namespace {

std::vector<RewardData>& waiting(const Call& call, Period period) {
  return call.account().seasons[std::size_t(period)].waiting;
}

Ranking rankingNow(const Call& call, Period period, int id) {
  return rankingOf(call.game, call.account(), period, seasonNow(period), id);
}

void tellWinners(const Call& call, WeeklyRewardTopUser& reply) {
  reply.weekly_reward = !waiting(call, Period::week).empty();
  reply.monthly_reward = !waiting(call, Period::month).empty();
  for (const int id : listedRankings(call.game.tables)) {
    const Ranking lastWeek = rankingOf(call.game, call.account(), Period::week, seasonNow(Period::week) - 1, id);
    for (const Ranking::Row& winner : lastWeek.top(1)) reply.info.push_back({id, winner.player->nickname});
  }
}

void tellAwards(const Call& call, WeeklyRewardAwardList& reply) {
  reply.weekly_reward_list = waiting(call, Period::week);
  reply.monthly_reward_list = waiting(call, Period::month);
  const Goods week = prizesFor(reply.weekly_reward_list), month = prizesFor(reply.monthly_reward_list);
  reply.weekly_reward_gold = week.gold;
  reply.weekly_reward_chip = week.chip;
  reply.monthly_reward_gold = month.gold;
  reply.monthly_reward_chip = month.chip;
}

std::vector<RewardData> placesNow(const Call& call, Period period) {
  std::vector<RewardData> places;
  for (const int id : listedRankings(call.game.tables))
    if (const int place = rankingNow(call, period, id).own().place) places.push_back({id, place});
  return places;
}

void tellPlaces(const Call& call, WeeklyRewardMyAward& reply) {
  reply.weekly_reward_list = placesNow(call, Period::week);
  reply.monthly_reward_list = placesNow(call, Period::month);
}

template <Period period>
void tellRanking(const Call& call, RewardRanking& reply) {
  const int id = call.game.tables.rankings.named(call.number("id")).id;
  const Ranking ranking = rankingNow(call, period, id);
  for (const auto& [place, score, player] : ranking.top(ranking::listedPlaces))
    reply.list.push_back({place, player->nickname, score});
  const Ranking::Row own = ranking.own();
  reply.my_rank = own.place;
  reply.my_score = own.score;
}

template <Period period>
void tellPlayer(const Call& call, RankedPlayer& reply) {
  const WeeklyRewardScript& ranking = call.game.tables.rankings.named(call.number("id"));
  const Account* const player = call.game.findPlayer(call.text("nickname"));
  require(player, Error::UnknownPlayer);
  const lineup::Kind kind = ranking::lineupOf(ranking.kind);
  const Account& own = call.account();
  reply.point =
      scoreIn(call.game, player->nickname == own.nickname ? own : *player, period, seasonNow(period), ranking.id);
  reply.banner = bannerCard(call.game, *player, player->banner);
  reply.line_up = joinIds(player->lineup(kind));
  reply.line_up_skin = joinIds(player->skins(kind));
}

template <Period period>
void pay(const Call& call, RankingPay& reply) {
  require(!waiting(call, period).empty(), Error::AlreadyTaken);
  for (const auto& [ranking, place] : waiting(call, period))
    if (period == Period::week && place == 1)
      call.game.database.afterwards([&game = call.game, nickname = call.nickname(), ranking] {
        game.sockets->announceWeekReward(nickname, ranking);
      });
  const Goods prizes = prizesFor(std::exchange(waiting(call, period), {}));
  call.account().gain(prizes, call.game.tables);
  reply.r_gold = prizes.gold;
  reply.r_chip = prizes.chip;
}

}  // namespace

void registerRankingRewardRequests(GameServer& game) {
  game.answer<WeeklyRewardTopUser>(tellWinners);
  game.answer<WeeklyRewardAwardList>(tellAwards);
  game.answer<WeeklyRewardMyAward>(tellPlaces);
  game.answer<WeeklyRewardInfo>(tellRanking<Period::week>);
  game.answer<MonthlyRewardInfo>(tellRanking<Period::month>);
  game.answer<BannerWeeklyRewardInfo>(tellPlayer<Period::week>);
  game.answer<BannerMonthlyRewardInfo>(tellPlayer<Period::month>);
  game.answer<WeeklyRewardRecv>(pay<Period::week>);
  game.answer<MonthlyRewardRecv>(pay<Period::month>);
}
