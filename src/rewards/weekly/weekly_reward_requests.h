// Requests for the weekly and monthly rankings: their players, the player's own places and unclaimed rewards, and last
// week's winners.
#pragma once

#include "data/player/reward_data.h"
#include "net/server_request.h"

struct WeeklyRewardTopUser : ReadRequest<WeeklyRewardTopUser> {
  static constexpr bool isQuiet = true;
  static constexpr bool isOfScene = false;
  static constexpr double minInterval = 300;
  bool weekly_reward = false, monthly_reward = false;
  std::vector<RewardFirstUser> info;
  FIELDS_WITH(HttpHandler, weekly_reward, monthly_reward, info)

  static void Request(const Callback& callback, const std::function<void(float)>& tooSoon) {
    Post({}, callback, {}, tooSoon);
  }
  void Succeed() override;
};

struct WeeklyRewardAwardList : ReadRequest<WeeklyRewardAwardList> {
  static constexpr bool isQuiet = true;
  // The reply counts in the next scene, too, as the lobby doesn't ask again at once.
  static constexpr bool isOfScene = false;
  std::vector<RewardData> weekly_reward_list, monthly_reward_list;
  int weekly_reward_gold = 0, weekly_reward_chip = 0, monthly_reward_gold = 0, monthly_reward_chip = 0;
  FIELDS_WITH(HttpHandler, weekly_reward_list, monthly_reward_list, weekly_reward_gold, weekly_reward_chip,
              monthly_reward_gold, monthly_reward_chip)

  static void Request(const Callback& callback) { Post({}, callback); }
  void Succeed() override;
  void Failed() override;  // lets the lobby send both requests again
};

// The player's current places in the running week and month.
struct WeeklyRewardMyAward : ReadRequest<WeeklyRewardMyAward> {
  std::vector<RewardData> weekly_reward_list, monthly_reward_list;
  FIELDS_WITH(HttpHandler, weekly_reward_list, monthly_reward_list)

  static void Request(const Callback& callback) { Post({}, callback); }
};

// ---- Requests of which the week and the month have one each

// Several players may share a place.
struct RewardRankUser {
  int rank = 0;
  std::string nickname;
  int score = 0;
  FIELDS(rank, nickname, score)
};

struct RewardRanking {
  std::vector<RewardRankUser> list;
  int my_rank = 0, my_score = 0;  // place 0: the player has no score
  FIELDS(list, my_rank, my_score)
};

template <class Self>
struct RewardRankingRequest : ReadRequest<Self, RewardRanking> {
  static void Request(int id, const HttpAgent::Callback<Self>& callback) { Self::Post({{"id", id}}, callback); }
};
struct WeeklyRewardInfo : RewardRankingRequest<WeeklyRewardInfo> {};
struct MonthlyRewardInfo : RewardRankingRequest<MonthlyRewardInfo> {};

// What the podium shows of a player.
struct RankedPlayer {
  std::string banner;
  std::string line_up, line_up_skin;  // five ids each; the skins may be left out
  int point = 0;
  FIELDS(banner, line_up, line_up_skin, point)
};

template <class Self>
struct RankedPlayerRequest : ReadRequest<Self, RankedPlayer> {
  static void Request(const std::string& nickname, int id, const HttpAgent::Callback<Self>& callback) {
    Self::Post({{"nickname", nickname}, {"id", id}}, callback);
  }
};
struct BannerWeeklyRewardInfo : RankedPlayerRequest<BannerWeeklyRewardInfo> {};
struct BannerMonthlyRewardInfo : RankedPlayerRequest<BannerMonthlyRewardInfo> {};

struct RankingPay {
  int r_gold = 0, r_chip = 0;
  FIELDS(r_gold, r_chip)
};

struct WeeklyRewardRecv : ServerRequest<WeeklyRewardRecv, RankingPay> {
  static void Request(const Callback& callback) { Post({}, callback); }
  void Succeed() override;
};

struct MonthlyRewardRecv : ServerRequest<MonthlyRewardRecv, RankingPay> {
  static void Request(const Callback& callback) { Post({}, callback); }
  void Succeed() override;
};
