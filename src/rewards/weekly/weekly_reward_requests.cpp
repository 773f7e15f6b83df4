#include "rewards/weekly/weekly_reward_requests.h"

#include "data/player/add_resource_data.h"
#include "data/player/user_data.h"

namespace {

void receive(const RankingPay& pay, bool isWeekly) {
  UserData& user = *UserData::Instance();
  user.IncResouce(isWeekly ? RecordTypes::Place::WeeklyReward : RecordTypes::Place::MonthlyReward,
                  AddResourceData().AddGold(pay.r_gold).AddChip(pay.r_chip), "");
  user.UpdateGetReward(isWeekly);
}

}  // namespace

void WeeklyRewardTopUser::Succeed() { UserData::Instance()->InitWeeklyReward(weekly_reward, monthly_reward, info); }

void WeeklyRewardAwardList::Succeed() {
  UserData::Instance()->InitWeeklyRewardDataList(weekly_reward_list, monthly_reward_list, weekly_reward_gold,
                                                 weekly_reward_chip, monthly_reward_gold, monthly_reward_chip);
}

void WeeklyRewardAwardList::Failed() {
  HttpAgent::TIME_CHECK_CLEAR<WeeklyRewardTopUser>();
  WarnOfError(*this);
}

void WeeklyRewardRecv::Succeed() { receive(*this, true); }

void MonthlyRewardRecv::Succeed() { receive(*this, false); }
