#include "research/research_script.h"

#include <algorithm>
#include <iterator>

#include "core/tables/lang.h"
#include "core/ui/ui_define.h"
#include "data/player/add_resource_data.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/skin_script.h"
#include "rules/errors.h"

namespace {

const TableFile<ResearchScript> file("research");

constexpr int superBallsMax = 10;  // of one reward
constexpr int stagesForChallenge = 10;

// Whether the player holds that many of something; id 0 asks for nothing.
using Count = bool (UserData::*)(int id, int& count) const;
bool holds(Count count, int id, int needed) {
  int held = 0;
  return id <= 0 || ((UserData::Instance().get()->*count)(id, held) && held >= needed);
}

bool canPay(const ResearchScript& goal) {
  const auto user = UserData::Instance();
  return user->Gold >= goal.Gold && user->Chip >= goal.Chip && user->BallSuper >= goal.BallSuper &&
         holds(&UserData::GetSprayCount, goal.SprayID, goal.SprayCount) &&
         holds(&UserData::GetModCount, goal.Mod1, goal.ModCount1) &&
         holds(&UserData::GetModCount, goal.Mod2, goal.ModCount2) &&
         holds(&UserData::GetModCount, goal.Mod3, goal.ModCount3) &&
         holds(&UserData::GetItemCount, goal.Item1, goal.ItemCount1) &&
         holds(&UserData::GetItemCount, goal.Item2, goal.ItemCount2) &&
         holds(&UserData::GetItemCount, goal.Item3, goal.ItemCount3);
}

bool hasFought(const ResearchScript& goal) {
  const auto record = UserRecord::Instance();
  return record->TotalWorld + record->TotalWorldChallenge >= goal.TotalWorld &&
         record->TotalLeague >= goal.TotalLeague && record->TotalLeagueKill >= goal.TotalLeagueKill &&
         record->TotalLeagueOne >= goal.TotalLeagueOne && record->LeagueBoxOpen >= goal.TotalLeagueBoxOpen &&
         record->TotalDefence >= goal.TotalDefence && record->TotalSummon >= goal.TotalSummon &&
         record->TotalConquest >= goal.TotalConquest && record->TotalConquestMission >= goal.TotalConquestMission &&
         record->TotalConquestHidden >= goal.TotalConquestHidden;
}

bool hasCleared(const ResearchScript& goal) {
  const auto user = UserData::Instance();
  const auto record = UserRecord::Instance();
  const auto asks = [](const std::string& grade) { return grade != "0"; };
  if (goal.ClearWorld > 0 && !user->IsCompletedStage(goal.ClearWorld)) return false;
  if (goal.ClearChallengeWorld > 0 &&
      user->GetCompleteChallengeLevelCount(goal.ClearChallengeWorld - 100) < stagesForChallenge)
    return false;
  if (asks(goal.ClearLeague) && !record->IsClearLeagueRank(goal.ClearLeague)) return false;
  if (asks(goal.ClearSummon) && goal.ClearSummonID > 0 &&
      !record->IsClearSummonRank(goal.ClearSummonID, goal.ClearSummon))
    return false;
  if (asks(goal.ClearConquest) && !record->IsClearConquestRank(goal.ClearConquest)) return false;
  return record->TotalDefenceRound >= goal.ClearDefence;
}

bool isOwnHero(int id) { return HeroData::GET(id) && HeroData::GET(id)->IsOwn; }

}  // namespace

void ResearchScript::read(Cells& row) {
  row.read(ID, 1);
  row.read(Kind);
  row.text(Name, "name");
  row.read(Sync, 0, 99);
  for (int* price : {&Gold, &Chip, &BallSuper}) row.read(*price, 0);
  row.read(TotalWorld, 0);
  row.read(TotalLeague, 0);
  row.read(TotalLeagueKill, 0, 9999);
  row.read(TotalLeagueOne, 0, 9);
  row.read(TotalLeagueBoxOpen, 0, 999);
  for (int* total : {&TotalDefence, &TotalSummon, &TotalConquest}) row.read(*total, 0);
  row.read(TotalConquestMission, 0, 9999);
  row.read(TotalConquestHidden, 0, 999);
  row.read(ClearWorld, 0);
  row.read(ClearChallengeWorld, 0, 999);
  row.read(ClearLeague);
  row.read(ClearSummonID, 0);
  row.read(ClearSummon);
  row.read(ClearConquest);
  row.read(ClearDefence, 0);
  for (int* thing :
       {&SprayID, &SprayCount, &Mod1, &ModCount1, &Mod2, &ModCount2, &Mod3, &ModCount3, &Item1, &ItemCount1, &Item2,
        &ItemCount2, &Item3, &ItemCount3, &TutorialID, &Reward, &RewardGold, &RewardChip})
    row.read(*thing, 0);

  if (Kind < MOD || Kind > ETC) throw TableError("there is no kind " + std::to_string(Kind));
  if (Kind == ETC && Reward > superBallsMax)
    throw TableError("it rewards too many super balls: " + std::to_string(Reward));
}

std::vector<TableRow<ResearchScript>> ResearchScript::GET_LIST(KIND kind) {
  std::vector<TableRow<ResearchScript>> goals;
  std::ranges::copy_if(GET_LIST(), std::back_inserter(goals), [&](const auto& goal) { return goal->Kind == kind; });
  return goals;
}

AddResourceData ResearchScript::price() const {
  AddResourceData goods;
  goods.AddGold(Gold).AddChip(Chip).AddBallSuper(BallSuper).AddSpray(SprayID, SprayCount);
  goods.AddMod(Mod1, ModCount1).AddMod(Mod2, ModCount2).AddMod(Mod3, ModCount3);
  goods.AddItem(Item1, ItemCount1).AddItem(Item2, ItemCount2).AddItem(Item3, ItemCount3);
  return goods;
}

AddResourceData ResearchScript::reward() const {
  AddResourceData goods;
  switch (Kind) {
    case MOD: goods.AddMod(Reward); break;
    case ITEM: goods.AddItem(Reward); break;
    case HERO: goods.hero = {Reward}; break;
    case SKIN: goods.AddSkin(Reward); break;
    case BANNER: goods.AddBanner(Reward); break;
    case ETC: goods.AddBallSuper(Reward); break;
  }
  return goods;
}

bool ResearchScript::isDone() const {
  if (Kind == MOD || Kind == ITEM) return false;
  if (Kind == HERO && HeroData::GET(Reward) && HeroData::GET(Reward)->IsOwn) return true;
  if (Kind == SKIN && UserData::Instance()->IsOwnSkin(Reward)) return true;
  return UserRecord::Instance()->IsCompleteResearch(ID);
}

bool ResearchScript::isMeetCondition() const {
  return !isDone() && UserData::GetSyncRate(UserData::Instance()->Exp) >= Sync && hasFought(*this) &&
         hasCleared(*this) && canPay(*this) && refusal().empty();
}

std::string ResearchScript::refusal() const {
  const UserData& user = *UserData::Instance();
  int held = 0;
  switch (Kind) {
    case MOD:
      user.GetModCount(Reward, held);
      return held >= UIDefine::MOD_HAVE_MAX ? Lang::MSG("RESEARCH_COUNT_OVER") : "";
    case ITEM:
      user.GetItemCount(Reward, held);
      return held >= UIDefine::ITEM_HAVE_MAX ? Lang::MSG("RESEARCH_COUNT_OVER") : "";
    case HERO: return isOwnHero(Reward) ? Lang::ERROR_MSG(int(Error::HeroOwned)) : "";
    case SKIN: {
      const TableRow<SkinScript> skin = SkinScript::GET(Reward);
      return skin && isOwnHero(skin->HeroID) ? "" : Lang::MSG("RESEARCH_SKIN_ERROR");
    }
    default: return "";
  }
}
