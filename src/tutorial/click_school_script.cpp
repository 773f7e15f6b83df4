#include "tutorial/click_school_script.h"

#include <algorithm>

#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/number.h"
#include "tutorial/tutorial_manager.h"

namespace {

const TableFile<ClickSchoolScript> file("click_school");

using Lesson = ClickSchoolScript;
using Tutorial = TutorialScript::SORT;

// An id that is none counts as 0.
std::vector<int> readIds(Cells& row) {
  std::vector<std::string> parts;
  row.read(parts);
  std::vector<int> ids;
  for (const std::string& part : parts) {
    const std::optional<int> id = engine::parseInt(part);
    if (!id) row.report(part, "NOT INT");
    ids.push_back(id.value_or(0));
  }
  return ids;
}

bool isUnit(int id, const Cells& row) {
  if (row.isAlone() || StageUnitScript::GET(id)) return true;
  row.report(std::to_string(id), "WRONG UNIT");
  return false;
}

template <auto amount>
int held(const Lesson&) {
  return UserData::Instance().get()->*amount;
}
template <auto count>
int done(const Lesson&) {
  return UserRecord::Instance().get()->*count;
}
template <auto countOfRank, UIDefine::RANK rank>
int owned(const Lesson&) {
  return (UserData::Instance().get()->*countOfRank)(rank);
}
template <UIDefine::RANK rank>
int ownedItems(const Lesson& lesson) {
  return UserData::Instance()->GetItemRankGradeCount(rank, rank == UIDefine::LEGENDARY ? lesson.legendaryItemGrade : 0);
}

// The goals that are numbers, and how far the player is.
struct Goal {
  int Lesson::*needed;
  int (*reached)(const Lesson&);
};
constexpr Goal goals[] = {
    {&Lesson::clearDefence, done<&UserRecord::TotalDefenceRound>},
    {&Lesson::normalMod, owned<&UserData::GetModRankCount, UIDefine::NONE>},
    {&Lesson::rareMod, owned<&UserData::GetModRankCount, UIDefine::RARE>},
    {&Lesson::legendaryMod, owned<&UserData::GetModRankCount, UIDefine::LEGENDARY>},
    {&Lesson::superMod, owned<&UserData::GetModRankCount, UIDefine::SUPER>},
    {&Lesson::normalItem, ownedItems<UIDefine::NONE>},
    {&Lesson::rareItem, ownedItems<UIDefine::RARE>},
    {&Lesson::legendaryItem, ownedItems<UIDefine::LEGENDARY>},
    {&Lesson::normalSpray, owned<&UserData::GetSprayRankCount, UIDefine::NONE>},
    {&Lesson::rareSpray, owned<&UserData::GetSprayRankCount, UIDefine::RARE>},
    {&Lesson::legendarySpray, owned<&UserData::GetSprayRankCount, UIDefine::LEGENDARY>},
    {&Lesson::rareSkin, owned<&UserData::GetSkinRankCount, UIDefine::RARE>},
    {&Lesson::legendarySkin, owned<&UserData::GetSkinRankCount, UIDefine::LEGENDARY>},
    {&Lesson::gold, held<&UserData::Gold>},
    {&Lesson::chip, held<&UserData::Chip>},
    {&Lesson::ballOpen, done<&UserRecord::BallOpen>},
    {&Lesson::ballSuperOpen, done<&UserRecord::BallSuperOpen>},
    {&Lesson::leagueBoxOpen, done<&UserRecord::LeagueBoxOpen>},
    {&Lesson::attendance, done<&UserRecord::TotalAttendance>},
    {&Lesson::supplyBoxBreak, done<&UserRecord::SupplyBreak>},
    {&Lesson::normalModSplit, done<&UserRecord::NormalModSplitCount>},
    {&Lesson::rareModSplit, done<&UserRecord::RareModSplitCount>},
    {&Lesson::legendaryModSplit, done<&UserRecord::LegendaryModSplitCount>},
    {&Lesson::normalItemSplit, done<&UserRecord::NormalItemSplitCount>},
    {&Lesson::rareItemSplit, done<&UserRecord::RareItemSplitCount>},
    {&Lesson::normalSpraySplit, done<&UserRecord::NormalSpraySplitCount>},
    {&Lesson::rareSpraySplit, done<&UserRecord::RareSpraySplitCount>},
    {&Lesson::superModMix, done<&UserRecord::ModCombineCount>},
    {&Lesson::heroMix, done<&UserRecord::HeroCombineCount>},
    {&Lesson::legendaryItemMix, done<&UserRecord::ItemCombineCount>},
    {&Lesson::overClockFail, done<&UserRecord::OverclockFail>},
    {&Lesson::modResearch, done<&UserRecord::ModResearchCount>},
    {&Lesson::itemResearch, done<&UserRecord::ItemResearchCount>},
    {&Lesson::exploration, done<&UserRecord::TotalExplorationCount>},
    {&Lesson::explorationHistory, done<&UserRecord::HistoryExplorationCount>},
    {&Lesson::explorationMyth, done<&UserRecord::MythologyExplorationCount>},
    {&Lesson::explorationLiterature, done<&UserRecord::LiteratureExplorationCount>},
};

bool hasReachedNumbers(const Lesson& lesson) {
  return std::ranges::all_of(goals, [&](const Goal& goal) {
    const int needed = lesson.*goal.needed;
    return needed <= 0 || goal.reached(lesson) >= needed;
  });
}

bool hasClearedStages(const Lesson& lesson) {
  const auto user = UserData::Instance();
  return (lesson.clearWorld <= 0 || user->IsCompletedStage(lesson.clearWorld)) &&
         (lesson.clearChallengeWorld <= 0 || user->IsCompleteChallengeLevel(lesson.clearChallengeWorld - 100));
}

bool hasReachedRanks(const Lesson& lesson) {
  const auto record = UserRecord::Instance();
  const auto all = [](const std::vector<std::string>& ranks, const auto& isReached) {
    return std::ranges::all_of(ranks, [&](const std::string& rank) { return rank == "0" || isReached(rank); });
  };
  return all(lesson.clearLeague, [&](const std::string& rank) { return record->IsClearLeagueRank(rank); }) &&
         all(lesson.clearConquest, [&](const std::string& rank) { return record->IsClearConquestRank(rank); }) &&
         (lesson.clearSummonID <= 0 || all(lesson.clearSummonRank, [&](const std::string& rank) {
            return record->IsClearSummonRank(lesson.clearSummonID, rank);
          }));
}

bool isOver(Tutorial tutorial) { return TutorialManager::Instance()->isCompleteTutorialSort(tutorial); }

bool hasMissionsOfTheWorld() {
  return UserRecord::Instance()->GetWorldMission(0).i > 0 && UserData::Instance()->IsRewardStageSuperball(1);
}

}  // namespace

void ClickSchoolScript::read(Cells& row) {
  row.read(id, 1, 9999);
  row.read(openSorts);
  row.read(sort);
  if (sort < SORT::NONE || sort > SORT::STATISTICS) throw TableError("there is no sort " + std::to_string(int(sort)));
  row.read(title);
  row.text(name, "Name");
  row.text(desc, "Desc");
  row.text(startDesc, "StartDesc");
  row.text(endDesc, "EndDesc");
  nextIDs = readIds(row);
  row.read(tutorialSort);

  row.read(clearWorld, 0, 99);
  row.read(clearChallengeWorld, 0, 999);
  row.read(clearLeague, 16);
  row.read(clearSummonID, 0, 9999);
  if (clearSummonID > 0) isUnit(clearSummonID, row);
  row.read(clearSummonRank, 16);
  row.read(clearConquest, 16);
  row.read(clearDefence, 0, 100);
  getHeroID = readIds(row);
  std::erase(getHeroID, 0);
  std::ranges::copy_if(getHeroID, std::back_inserter(getHeroIDs), [&](int hero) { return isUnit(hero, row); });

  for (int* owned : {&normalMod, &rareMod, &legendaryMod, &superMod, &normalItem, &rareItem}) row.read(*owned, 0, 999);
  row.read(legendaryItemGrade, 0, 9);
  for (int* owned : {&legendaryItem, &normalSpray, &rareSpray, &legendarySpray, &rareSkin, &legendarySkin})
    row.read(*owned, 0, 999);
  for (int* owned : {&gold, &chip}) row.read(*owned, 0, 100'000'000);

  row.read(ballOpen, 0, 999'000);
  for (int* done : {&ballSuperOpen, &leagueBoxOpen}) row.read(*done, 0, 99'999);
  for (int* done : {&attendance, &supplyBoxBreak}) row.read(*done, 0, 9999);
  for (int* split : {&normalModSplit, &rareModSplit, &legendaryModSplit, &normalItemSplit, &rareItemSplit})
    row.read(*split, 0, 100'000);
  for (int* split : {&normalSpraySplit, &rareSpraySplit}) row.read(*split, 0, 100'000);
  for (int* mix : {&superModMix, &heroMix, &legendaryItemMix}) row.read(*mix, 0, 9999);
  row.read(overClockFail, 0, 999'999);
  for (int* research : {&modResearch, &itemResearch}) row.read(*research, 0, 9999);
  for (int* explored : {&exploration, &explorationHistory, &explorationMyth, &explorationLiterature})
    row.read(*explored, 0, 99'999);

  row.read(rewardGold, 0, 99'900'000);
  for (int* reward : {&rewardChip, &rewardBall}) row.read(*reward, 0, 999'000);
  row.read(rewardBallSuper, 0, 999);
}

std::vector<TableRow<ClickSchoolScript>> ClickSchoolScript::GET_LIST(SORT sort) {
  std::vector<TableRow<ClickSchoolScript>> lessons;
  std::ranges::copy_if(GET_LIST(), std::back_inserter(lessons),
                       [&](const auto& lesson) { return lesson->sort == sort; });
  return lessons;
}

bool ClickSchoolScript::IsOpen() const {
  if (sort != SORT::LEARNING && UserRecord::Instance()->IsAlreadyRewardSchool(id)) return false;
  return std::ranges::all_of(openSorts, [this](OPEN_SORT condition) { return CheckOpenSort(condition); });
}

bool ClickSchoolScript::CheckOpenSort(OPEN_SORT condition) const {
  switch (condition) {
    case OPEN_SORT::NONE: return true;
    case OPEN_SORT::BEFORE_ID:
      return std::ranges::all_of(GET_LIST(), [this](const auto& other) {
        return !other->IsNextID(id) || UserRecord::Instance()->IsAlreadyRewardSchool(other->id);
      });
    case OPEN_SORT::WORLD_1_CLEAR: return UserData::Instance()->IsCompletedStage(1);
    case OPEN_SORT::WORLD_2_CLEAR: return UserData::Instance()->IsCompletedStage(2);
    case OPEN_SORT::HERO_RANK_30: return HeroData::CheckHeroRankTech(30, 0);
    case OPEN_SORT::HERO_RANK_TECH_30: return HeroData::CheckHeroRankTech(30, 30);
    case OPEN_SORT::HERO_RANK_TECH_50: return HeroData::CheckHeroRankTech(50, 50);
    case OPEN_SORT::TUTORIAL_10_COMPLETE: return isOver(Tutorial::FIRST_CLAN_VIEW);
    case OPEN_SORT::TUTORIAL_6_COMPLETE: return isOver(Tutorial::FIRST_DEFENCE_VIEW);
    case OPEN_SORT::TUTORIAL_7_COMPLETE: return isOver(Tutorial::FIRST_SUMMON_VIEW);
    case OPEN_SORT::TUTORIAL_80_COMPLETE: return hasMissionsOfTheWorld() && isOver(Tutorial::WORLD_PLAY_100);
    default: return false;
  }
}

bool ClickSchoolScript::IsComplete() const {
  const auto record = UserRecord::Instance();
  return record->IsClickSchoolStart() && hasReachedNumbers(*this) && hasClearedStages(*this) &&
         hasReachedRanks(*this) && std::ranges::all_of(getHeroID, [&](int hero) { return record->IsGetHero(hero); });
}

bool ClickSchoolScript::IsNextID(int lesson) const { return std::ranges::count(nextIDs, lesson) > 0; }
