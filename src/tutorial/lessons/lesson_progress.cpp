#include "tutorial/lessons/lesson_progress.h"

#include <vector>

#include "core/tables/lang.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "tutorial/click_school_script.h"

using namespace engine;
using enum UIDefine::RANK;

namespace {

constexpr int stagesOfAChallenge = 10;

struct Count {
  int reached = 0, needed = 0;
};
struct RankCount {
  UIDefine::RANK rank;
  Count owned, split{};  // the second only where the first isn't asked for
};

std::string coloured(const std::string& text, bool isReached) {
  return ZQColor::SetColorHtml(isReached ? ZQColor::Color::GREEN : ZQColor::Color::RED, text);
}

std::string countText(Count count) {
  return "(" + coloured(toText(count.reached, "n0"), count.reached >= count.needed) + "/" + toText(count.needed, "n0") +
         ")";
}

std::string rankLabel(UIDefine::RANK rank) {
  const char* const key = rank == NONE ? "Normal" : rank == RARE ? "RARE" : rank == LEGENDARY ? "LEGENDARY" : "SUPER";
  return format("<color={0}>{1}</color>", UIDefine::GET_RANK_COLOR_STRING(rank), Lang::MSG(key));
}

// One rank alone needs no name.
std::string rankText(const std::vector<RankCount>& ranks) {
  std::string last, all;
  int parts = 0;
  for (const RankCount& each : ranks) {
    const Count count = each.owned.needed > 0 ? each.owned : each.split;
    if (count.needed <= 0) continue;
    last = countText(count);
    all += (parts++ > 0 ? " " : "") + rankLabel(each.rank) + " " + last;
  }
  return parts == 1 ? last : all;
}

std::string heroText(const std::vector<int>& heroes) {
  std::string names;
  for (const int hero : heroes)
    names += (names.empty() ? "" : ", ") +
             coloured(StageUnitScript::GET(hero)->name, UserRecord::Instance()->IsGetHero(hero));
  return "(" + names + ")";
}

std::string collectionText(const ClickSchoolScript& lesson) {
  const UserData& user = *UserData::Instance();
  const UserRecord& done = *UserRecord::Instance();
  const std::vector<RankCount> collections[] = {
      {{NONE, {user.GetModRankCount(NONE), lesson.normalMod}, {done.NormalModSplitCount, lesson.normalModSplit}},
       {RARE, {user.GetModRankCount(RARE), lesson.rareMod}, {done.RareModSplitCount, lesson.rareModSplit}},
       {LEGENDARY,
        {user.GetModRankCount(LEGENDARY), lesson.legendaryMod},
        {done.LegendaryModSplitCount, lesson.legendaryModSplit}},
       {SUPER, {user.GetModRankCount(SUPER), lesson.superMod}}},
      {{NONE,
        {user.GetItemRankGradeCount(NONE, 0), lesson.normalItem},
        {done.NormalItemSplitCount, lesson.normalItemSplit}},
       {RARE, {user.GetItemRankGradeCount(RARE, 0), lesson.rareItem}, {done.RareItemSplitCount, lesson.rareItemSplit}},
       {LEGENDARY, {user.GetItemRankGradeCount(LEGENDARY, lesson.legendaryItemGrade), lesson.legendaryItem}}},
      {{NONE,
        {user.GetSprayRankCount(NONE), lesson.normalSpray},
        {done.NormalSpraySplitCount, lesson.normalSpraySplit}},
       {RARE, {user.GetSprayRankCount(RARE), lesson.rareSpray}, {done.RareSpraySplitCount, lesson.rareSpraySplit}},
       {LEGENDARY, {user.GetSprayRankCount(LEGENDARY), lesson.legendarySpray}}},
      {{RARE, {user.GetSkinRankCount(RARE), lesson.rareSkin}},
       {LEGENDARY, {user.GetSkinRankCount(LEGENDARY), lesson.legendarySkin}}},
  };
  for (const std::vector<RankCount>& ranks : collections)
    if (std::string text = rankText(ranks); !text.empty()) return text;
  return "";
}

std::string counterText(const ClickSchoolScript& lesson) {
  const UserData& user = *UserData::Instance();
  const UserRecord& done = *UserRecord::Instance();
  if (lesson.clearChallengeWorld > 0)
    return countText({user.GetCompleteChallengeLevelCount(lesson.clearChallengeWorld - 100), stagesOfAChallenge});
  const Count counters[] = {
      {user.Gold, lesson.gold},
      {user.Chip, lesson.chip},
      {done.BallOpen, lesson.ballOpen},
      {done.BallSuperOpen, lesson.ballSuperOpen},
      {done.LeagueBoxOpen, lesson.leagueBoxOpen},
      {done.TotalAttendance, lesson.attendance},
      {done.SupplyBreak, lesson.supplyBoxBreak},
      {done.ModCombineCount, lesson.superModMix},
      {done.HeroCombineCount, lesson.heroMix},
      {done.ItemCombineCount, lesson.legendaryItemMix},
      {done.OverclockFail, lesson.overClockFail},
      {done.ModResearchCount, lesson.modResearch},
      {done.ItemResearchCount, lesson.itemResearch},
      {done.TotalExplorationCount, lesson.exploration},
      {done.HistoryExplorationCount, lesson.explorationHistory},
      {done.MythologyExplorationCount, lesson.explorationMyth},
      {done.LiteratureExplorationCount, lesson.explorationLiterature},
  };
  for (const Count count : counters)
    if (count.needed > 0) return countText(count);
  return "";
}

}  // namespace

std::string progressText(const ClickSchoolScript& lesson) {
  if (!lesson.getHeroIDs.empty()) return heroText(lesson.getHeroIDs);
  const std::string collection = collectionText(lesson);
  return collection.empty() ? counterText(lesson) : collection;
}
