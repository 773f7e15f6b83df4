// The rewards for high ranks of the last week and month: whether one waits, what for, and who came first.
#pragma once

#include "data/player/reward_data.h"
#include "net/transport/server_request.h"

struct WeeklyRewardTopUser : ServerRequest<WeeklyRewardTopUser> {
  static constexpr double interval = 300;
  bool weekly_reward = false, monthly_reward = false;
  std::vector<RewardFirstUser> info;
  FIELDS_WITH(HttpHandler, weekly_reward, monthly_reward, info)

  static void Request(const Callback& callback, const std::function<void(float)>& tooSoon) {
    Post({}, callback, {}, tooSoon);
  }
  void Succeed() override;
};

struct WeeklyRewardAwardList : ServerRequest<WeeklyRewardAwardList> {
  std::vector<RewardData> weekly_reward_list, monthly_reward_list;
  int weekly_reward_gold = 0, weekly_reward_chip = 0, monthly_reward_gold = 0, monthly_reward_chip = 0;
  FIELDS_WITH(HttpHandler, weekly_reward_list, monthly_reward_list, weekly_reward_gold, weekly_reward_chip,
              monthly_reward_gold, monthly_reward_chip)

  static void Request(const Callback& callback) { Post({}, callback); }
  void Succeed() override;
};
