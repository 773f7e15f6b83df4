#include "net/requests/weekly_reward_requests.h"

#include "data/player/user_data.h"

void WeeklyRewardTopUser::Succeed() { UserData::Instance()->InitWeeklyReward(weekly_reward, monthly_reward, info); }

void WeeklyRewardAwardList::Succeed() {
  UserData::Instance()->InitWeeklyRewardDataList(weekly_reward_list, monthly_reward_list, weekly_reward_gold,
                                                 weekly_reward_chip, monthly_reward_gold, monthly_reward_chip);
}
