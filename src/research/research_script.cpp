#include "research/research_script.h"

#include <algorithm>
#include <iterator>

#include "core/tables/lang.h"
#include "core/ui/ui_define.h"
#include "data/player/add_resource_data.h"
#include "data/player/feats.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/skin_script.h"
#include "rules/errors.h"
#include "rules/levels.h"

namespace {

const TableFile<ResearchScript> file("research");

constexpr int superBallsMax = 10;  // for one reward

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

std::vector<Progress> ResearchScript::progress(const Feats& feats) const {
  std::vector<Progress> goals;
  ask(goals, {{Feat::World, TotalWorld, feats.TotalWorld + feats.TotalWorldChallenge},
              {Feat::League, TotalLeague, feats.TotalLeague},
              {Feat::LeagueKills, TotalLeagueKill, feats.TotalLeagueKill},
              {Feat::LeagueFirsts, TotalLeagueOne, feats.TotalLeagueOne},
              {Feat::LeagueBoxes, TotalLeagueBoxOpen, feats.LeagueBoxOpen},
              {Feat::Defence, TotalDefence, feats.TotalDefence},
              {Feat::Summon, TotalSummon, feats.TotalSummon},
              {Feat::Conquest, TotalConquest, feats.TotalConquest},
              {Feat::ConquestMissions, TotalConquestMission, feats.TotalConquestMission},
              {Feat::ConquestHidden, TotalConquestHidden, feats.TotalConquestHidden}});
  ask(goals,
      {.stage = ClearWorld,
       .challenge = ClearChallengeWorld,
       .defenceRound = ClearDefence,
       .boss = ClearSummonID,
       .league = {ClearLeague},
       .summon = {ClearSummon},
       .conquest = {ClearConquest}},
      feats);
  ask(goals, {{Feat::Sync, Sync, level::syncRate(feats.exp)}});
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
    case HERO: goods.AddHero(Reward); break;
    case SKIN: goods.AddSkin(Reward); break;
    case BANNER: goods.AddBanner(Reward); break;
    case ETC: goods.AddBallSuper(Reward); break;
  }
  return goods;
}

std::vector<ResearchScript::Payment> ResearchScript::payments() const {
  const UserData& user = *UserData::Instance();
  std::vector<Payment> all;
  const auto thing = [&](const char* key, int id, int needed, bool (UserData::*count)(int, int&) const) {
    if (id <= 0) return;
    Payment& added = all.emplace_back(Payment{key, id, needed});
    (user.*count)(id, added.held);
  };
  const auto currency = [&](const char* key, int needed, int held) {
    if (needed > 0) all.push_back({key, 0, needed, held});
  };
  thing("SPRAY", SprayID, SprayCount, &UserData::GetSprayCount);
  thing("MOD1", Mod1, ModCount1, &UserData::GetModCount);
  thing("MOD2", Mod2, ModCount2, &UserData::GetModCount);
  thing("MOD3", Mod3, ModCount3, &UserData::GetModCount);
  thing("ITEM1", Item1, ItemCount1, &UserData::GetItemCount);
  thing("ITEM2", Item2, ItemCount2, &UserData::GetItemCount);
  thing("ITEM3", Item3, ItemCount3, &UserData::GetItemCount);
  currency("GOLD", Gold, user.Gold);
  currency("CHIP", Chip, user.Chip);
  currency("BALL_SUPER", BallSuper, user.BallSuper);
  return all;
}

bool ResearchScript::isDone() const {
  if (Kind == MOD || Kind == ITEM) return false;
  if (Kind == HERO && HeroData::GET(Reward) && HeroData::GET(Reward)->IsOwn) return true;
  if (Kind == SKIN && UserData::Instance()->IsOwnSkin(Reward)) return true;
  return UserRecord::Instance()->IsCompleteResearch(ID);
}

bool ResearchScript::isMeetCondition() const {
  return !isDone() && std::ranges::all_of(payments(), [](const Payment& each) { return each.held >= each.needed; }) &&
         areReached(progress(UserRecord::Instance()->feats()));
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
