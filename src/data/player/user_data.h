// The player's account, as last sent by the server: name, possessions and progress. Replies to requests update it.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/base/capped_sum.h"
#include "core/base/singleton.h"
#include "core/ui/ui_define.h"
#include "data/player/reward_data.h"
#include "data/records/record_types.h"
#include "data/tables/buff_script.h"
#include "engine/base/event.h"
#include "engine/base/ordered_map.h"
#include "rules/levels.h"

class AddResourceData;

// The player's progress in a stage, as sent with the login.
struct StageInfo {
  int id = 0;
  int stage_now = 1;          // the part that the player has reached
  std::vector<int> s_f;       // by challenge: 1 if it was won
  bool stage_reward = false;  // whether the super ball of the completed stage was opened
  FIELDS(id, stage_now, s_f, stage_reward)
};
// The id of a thing, and how many copies the player owns.
struct OwnedInfo {
  int i = 0;
  int c = 0;
  FIELDS(i, c)
};
using SprayInfo = OwnedInfo;
using ModInfo = OwnedInfo;
using ItemInfo = OwnedInfo;

class UserData : public Singleton<UserData> {
  COMPONENT(UserData, Singleton<UserData>)

  // Called at login, before the other managers load the player's data.
  void Init(const std::string& nickname, int exp, int banner, int gold, int chip, int ball, int ball_super,
            const std::vector<StageInfo>& stage_info, const std::vector<int>& skin_list,
            const std::vector<SprayInfo>& spray_info, const std::vector<ModInfo>& mod_info,
            const std::vector<ItemInfo>& item_info);

  std::string Nickname;  // empty until the login
  int Exp = 0;
  int Banner = 0;
  int LoginDate = 0;  // the day of the month, in UTC

  // Called by `UpdateData` after changes, so that open screens show them. See also `followAccount`.
  using OnUpdateData = engine::Event<UserData&>;
  static inline OnUpdateData OnUpdateDataEvent;
  void UpdateData() { OnUpdateDataEvent(*this); }

  // Credits what the player has received, and reports it (`AccountEvents::received`). `place` and `data` are stored in
  // the record of received things; nothing is stored for `Place::None`.
  void IncResouce(RecordTypes::Place place, const AddResourceData& resource, const std::string& data);

  // ---- Currencies
  int Gold = 0, Chip = 0, Ball = 0, BallSuper = 0;
  void IncGold(int gold) { Gold = cappedSum(Gold, gold); }  // these two don't call UpdateData; the caller does
  void IncChip(int value) { Chip = cappedSum(Chip, value); }
  void DecGold(int gold) { change(Gold, -gold); }
  void DecChip(int value) { change(Chip, -value); }
  void IncBall(int value) { change(Ball, value); }
  void DecBall(int value) { change(Ball, -value); }
  void IncBallSuper(int value) { change(BallSuper, value); }
  void DecBallSuper(int value) { change(BallSuper, -value); }
  void UpdateBallSuper(int super) { UpdateBalls(Ball, super); }
  void UpdateBalls(int normal, int super);
  void UpdateExp(int exp) { Exp = exp; }
  void SetBanner(int banner_id) { Banner = banner_id; }

  // Experience determines the grade of sync, 0 to 5, which is shown as a percentage.
  static constexpr auto& SYNC_EXP = level::syncExp;
  static constexpr auto& SYNC_RATE = level::syncRates;
  int GetSyncIndex() const { return level::syncGrade(Exp); }
  bool IsSyncMax() const { return GetSyncIndex() == int(SYNC_EXP.size()); }
  int GetNextSyncExp() const { return IsSyncMax() ? 0 : SYNC_EXP[std::size_t(GetSyncIndex())]; }
  static int GetSyncRate(int exp) { return level::syncRate(exp); }
  static std::string SYNC_WITH_COLOR(int index) { return SYNC_WITH_COLOR_FOR_RATE(SYNC_RATE.at(std::size_t(index))); }
  static std::string SYNC_WITH_COLOR_FOR_RATE(int rate);
  std::string GetSync() const;  // during a tutorial this may be another value

  // ---- World map. Challenges are numbered from 1.
  int GetStageNow(int stage_id) const { return stage(stage_id).stage_now; }
  bool IsCompletedStage(int stage_id) const;
  bool IsCompletedStage() const;                                 // whether all stages are completed
  void SetStageNow(int stage_id, int stage_now);                 // ignored if the stage is completed
  void SetStageUpgradeOrDowngrade(int stage_id, int stage_now);  // ignored unless the stage is completed
  bool IsCompleteChallenge(int stageID, int challengeNo) const;
  void SetCompleteChallenge(int stageID, int challengeNo);
  int GetCompleteChallengeLevelCount(int challengeNo) const;
  bool IsCompleteChallengeLevel(int challengeNo) const;  // whether it was won in enough stages to be mastered
  bool IsRewardStageSuperball(int stageId) const { return stage(stageId).stage_reward; }
  void StageSuperballReward(int stageId) { stages[stageId].stage_reward = true; }

  // The player's things. The number of copies is limited; surplus copies are lost. The counts by rank and division are
  // numbers of different things, without copies.
  using Counts = engine::OrderedMap<int, int>;
  void AddSkin(int skin_id);
  bool IsOwnSkin(int skin_id) const { return skins.contains(skin_id); }
  int GetSkinRankCount(UIDefine::RANK rank) const;

  void IncSpray(int spray_id, int count);
  void DecSpray(int spray_id, int count);
  bool IsOwnSpray(int spray_id) const { return sprays.contains(spray_id); }
  bool GetSprayCount(int spray_id, int& spray_count) const;
  Counts GetAllSprays() const { return sprays; }
  int GetSprayRankCount(UIDefine::RANK rank) const;

  void IncMod(int mod_id, int count);
  void DecMod(int mod_id, int count);
  bool GetModCount(int mod_id, int& mod_count) const;
  int GetModCount(BuffScript::DIVISION division) const;
  int GetModCountForSuper() const { return GetModRankCount(UIDefine::SUPER); }
  int GetModRankCount(UIDefine::RANK rank) const;
  Counts GetAllMods() const;  // super mods first, then by division

  void IncItem(int item_id, int count);
  void DecItem(int item_id, int count);
  bool GetItemCount(int item_id, int& item_count) const;
  int GetItemDivisionCount(int division) const;
  Counts GetAllItems() const;                                       // sorted by division
  int GetItemRankGradeCount(UIDefine::RANK rank, int grade) const;  // only legendary items have grades; 0: any grade

  // The ends of the server's day and of the super pass.
  engine::Date StandardTime, SuperPassTime;  // UTC; Date() until the server has sent them
  void UpdateTime(double sec_std, double sec_sp);
  void UpdateSuperPassTime(double sec_sp) { SuperPassTime = engine::Date::fromUnix(sec_sp); }
  bool ValidStandardTime() const;  // whether StandardTime is the end of today
  bool ValidSuperPassTime() const { return engine::Date::utcNow() <= SuperPassTime; }
  int GetSuperPassRemainTime() const;  // seconds; negative if the pass has expired

  // Products of the shop that the player has ever bought.
  std::vector<int> purchaseProduct;
  void SetPurchaseProduct(const std::vector<int>& product);
  void SetPurchaseProduct(int product);
  bool isFirstPurchase(const std::string& code) const;

  // Weekly and monthly rewards, for high places in the rankings.
  bool weekly_reward = false, monthly_reward = false;  // whether rewards can be collected
  std::vector<RewardFirstUser> weekly_reward_info;     // winners of the first prizes
  std::vector<RewardData> weekly_reward_data, monthly_reward_data;
  int weekly_reward_gold = 0, weekly_reward_chip = 0, monthly_reward_gold = 0, monthly_reward_chip = 0;
  // Rewards for the player's present places.
  std::vector<RewardData> current_weekly_reward_data, current_monthly_reward_data;
  void InitWeeklyReward(bool wr, bool mr, const std::vector<RewardFirstUser>& infos);
  void InitWeeklyRewardDataList(const std::vector<RewardData>& wd, const std::vector<RewardData>& md, int wg, int wc,
                                int mg, int mc);
  void InitCurrentWeeklyReward(const std::vector<RewardData>& wd, const std::vector<RewardData>& md);
  bool IsEnableGetReward() const { return weekly_reward || monthly_reward; }
  bool IsEnableGetWeeklyReward() const { return weekly_reward; }
  bool IsEnableGetMonthlyReward() const { return monthly_reward; }
  void UpdateGetReward(bool isWeekly);  // called when the reward was collected
  std::optional<RewardFirstUser> GetRewardFirstRandomUser() const;

 private:
  void change(int& currency, int by);
  const StageInfo& stage(int stage_id) const;

  std::map<int, StageInfo> stages;
  std::set<int> skins;
  Counts sprays, mods, items;
};
