#include "data/player/user_data.h"

#include <algorithm>

#include "core/base/capped_sum.h"
#include "core/base/logger.h"
#include "data/player/account_events.h"
#include "data/player/add_resource_data.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "data/tables/product_script.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/random.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(UserData)

void UserData::Init(const std::string& nickname, int exp, int banner, int gold, int chip, int ball, int ball_super,
                    const std::vector<StageInfo>& stage_info, const std::vector<int>& skin_list,
                    const std::vector<SprayInfo>& spray_info, const std::vector<ModInfo>& mod_info,
                    const std::vector<ItemInfo>& item_info) {
  Nickname = nickname;
  Exp = exp;
  Banner = banner;
  Gold = gold;
  Chip = chip;
  Ball = ball;
  BallSuper = ball_super;
  LoginDate = Date::utcNow().parts().day;

  stages.clear();
  for (const StageInfo& info : stage_info) stages[info.id] = info;
  for (const auto& row : StageDataScript::GET_LIST())
    if (!stages.contains(row->ID)) Logger::Warning("the login says nothing of stage {0}; it begins anew", row->ID);

  skins.clear();
  sprays.clear();
  mods.clear();
  items.clear();
  for (const int skin : skin_list) AddSkin(skin);
  for (const SprayInfo& info : spray_info) IncSpray(info.i, info.c);
  for (const ModInfo& info : mod_info) IncMod(info.i, info.c);
  for (const ItemInfo& info : item_info) IncItem(info.i, info.c);
}

void UserData::IncResouce(RecordTypes::Place place, const AddResourceData& resource, const std::string& data) {
  Gold = cappedSum(Gold, resource.gold);
  Chip = cappedSum(Chip, resource.chip);
  Ball = cappedSum(Ball, resource.ball);
  BallSuper = cappedSum(BallSuper, resource.ballSuper);
  for (const int mod : resource.mod) IncMod(mod, 1);
  for (const int item : resource.item) IncItem(item, 1);
  for (const int skin : resource.skin) AddSkin(skin);
  for (const int spray : resource.spray) IncSpray(spray, 1);
  for (const int id : resource.hero) {
    UserRecord::Instance()->UpdateGetHeroID(id);
    if (const auto hero = HeroData::GET(id))
      hero->Purchase();
    else
      Logger::Warning("there is no hero {0} to own", id);
  }
  UpdateData();

  if (place != RecordTypes::Place::None) RecordManager::Instance()->ItemGet(place, resource, data);
  AccountEvents::received(place, resource, data);
}

void UserData::change(int& currency, int by) {
  currency = cappedSum(currency, by);
  UpdateData();
}

void UserData::UpdateBalls(int normal, int super) {
  Ball = normal;
  BallSuper = super;
  UpdateData();
}

std::string UserData::SYNC_WITH_COLOR_FOR_RATE(int rate) {
  return "<color=#B85FF1FF>" + std::to_string(rate) + "%</color>";
}

std::string UserData::GetSync() const {
  const TutorialManager& tutorial = *TutorialManager::Instance();
  const int told = tutorial.isPlayTutorial() ? tutorial.GetSync() : -1;
  if (told == 0) return "?";
  return SYNC_WITH_COLOR(told == 1 || told == 2 ? told - 1 : GetSyncIndex());
}

void UserData::UpdateTime(double sec_std, double sec_sp) {
  const Date dayEnd = Date::fromUnix(sec_std), now = Date::utcNow();
  // If the device's clock is some seconds ahead, the day counts as valid until the server's has ended, too.
  StandardTime = dayEnd < now ? now + fromSeconds(60) : dayEnd;
  UpdateSuperPassTime(sec_sp);
}

// The day has also changed if its end is more than a day ahead, because the server's clock was set back.
bool UserData::ValidStandardTime() const {
  constexpr std::chrono::hours longestDay(25);  // more than 24, as the device's clock may be some seconds behind
  const TimeSpan left = StandardTime - Date::utcNow();
  return left >= TimeSpan() && left < longestDay;
}

int UserData::GetSuperPassRemainTime() const {
  constexpr double most = std::numeric_limits<int>::max();
  return int(std::clamp(toSeconds(SuperPassTime - Date::utcNow()), -most, most));
}

void UserData::SetPurchaseProduct(const std::vector<int>& product) {
  purchaseProduct.insert(purchaseProduct.end(), product.begin(), product.end());
}
void UserData::SetPurchaseProduct(int product) {
  if (std::ranges::count(purchaseProduct, product) == 0) purchaseProduct.push_back(product);
}
bool UserData::isFirstPurchase(const std::string& code) const {
  const TableRow<ProductScript> product = ProductScript::GET(code);
  return product && std::ranges::count(purchaseProduct, product->id) == 0;
}

void UserData::InitWeeklyReward(bool wr, bool mr, const std::vector<RewardFirstUser>& infos) {
  weekly_reward = wr;
  monthly_reward = mr;
  weekly_reward_info = infos;
  std::erase_if(weekly_reward_info, [](const RewardFirstUser& first) { return first.nickname.empty(); });
  UpdateData();
}

void UserData::InitWeeklyRewardDataList(const std::vector<RewardData>& wd, const std::vector<RewardData>& md, int wg,
                                        int wc, int mg, int mc) {
  weekly_reward_data = wd;
  monthly_reward_data = md;
  weekly_reward_gold = wg;
  weekly_reward_chip = wc;
  monthly_reward_gold = mg;
  monthly_reward_chip = mc;
  UpdateData();
}

void UserData::InitCurrentWeeklyReward(const std::vector<RewardData>& wd, const std::vector<RewardData>& md) {
  current_weekly_reward_data = wd;
  current_monthly_reward_data = md;
}

void UserData::UpdateGetReward(bool isWeekly) {
  (isWeekly ? weekly_reward : monthly_reward) = false;
  (isWeekly ? weekly_reward_data : monthly_reward_data).clear();
  (isWeekly ? weekly_reward_gold : monthly_reward_gold) = 0;
  (isWeekly ? weekly_reward_chip : monthly_reward_chip) = 0;
}

std::optional<RewardFirstUser> UserData::GetRewardFirstRandomUser() const {
  if (weekly_reward_info.empty()) return {};
  return weekly_reward_info[std::size_t(randomInt(0, int(weekly_reward_info.size())))];
}
