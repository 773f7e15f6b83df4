#include "tutorial/click_school_script.h"

#include <algorithm>

#include "core/tables/text_numbers.h"
#include "data/player/feats.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/number.h"
#include "tutorial/lesson_opening.h"
#include "tutorial/tutorial_manager.h"

namespace {

const TableFile<ClickSchoolScript> file("click_school");

using Lesson = ClickSchoolScript;

// Invalid ids count as 0.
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

PlayerProgress ownPupil() {
  const UserData& user = *UserData::Instance();
  const UserRecord& record = *UserRecord::Instance();
  PlayerProgress player{.tutorials = TutorialManager::tutorialInfo.complete_tutorial,
                        .hasMissionsOfTheWorld = record.GetWorldMission(0).i > 0 && user.IsRewardStageSuperball(1)};
  for (const auto& lesson : Lesson::GET_LIST())
    if (!record.IsAlreadyRewardSchool(lesson->id)) player.addFollowingLessons(*lesson);
  for (const auto& stage : StageDataScript::GET_LIST())
    if (user.IsCompletedStage(stage->ID)) player.stages.insert(stage->ID);
  for (const auto& hero : HeroData::GET_HERO_DATAS())
    if (hero->IsOwn) player.addHero(hero->Rank, hero->Tech);
  return player;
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

  if (row.isAlone()) return;
  const std::vector<Progress> goals = progress(Feats());  // never empty: the first goal is that the school has begun
  for (std::string* text : {&name, &desc}) *text = withRowNumbers(*text, {goals.back().needed, clearChallengeWorld});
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

bool ClickSchoolScript::CheckOpenSort(OPEN_SORT condition) const { return isOpenTo(ownPupil(), id, condition); }

std::vector<Progress> ClickSchoolScript::progress(const Feats& feats) const {
  using enum UIDefine::RANK;
  std::vector<Progress> goals;
  ask(goals, {{Feat::School, 1, feats.hasBegunSchool}});
  for (const int hero : getHeroID)
    ask(goals, {{Feat::Hero, 1, std::ranges::count(feats.HeroCollection, hero) > 0, hero}});
  const int legendaryItems = feats.legendaryItems.at(std::size_t(legendaryItemGrade));
  ask(goals, {{Feat::Mod, normalMod, feats.mods[NONE], NONE},
              {Feat::Mod, normalModSplit, feats.NormalModSplitCount, NONE},
              {Feat::Mod, rareMod, feats.mods[RARE], RARE},
              {Feat::Mod, rareModSplit, feats.RareModSplitCount, RARE},
              {Feat::Mod, legendaryMod, feats.mods[LEGENDARY], LEGENDARY},
              {Feat::Mod, legendaryModSplit, feats.LegendaryModSplitCount, LEGENDARY},
              {Feat::Mod, superMod, feats.mods[SUPER], SUPER},
              {Feat::Item, normalItem, feats.items[NONE], NONE},
              {Feat::Item, normalItemSplit, feats.NormalItemSplitCount, NONE},
              {Feat::Item, rareItem, feats.items[RARE], RARE},
              {Feat::Item, rareItemSplit, feats.RareItemSplitCount, RARE},
              {Feat::Item, legendaryItem, legendaryItems, LEGENDARY},
              {Feat::Spray, normalSpray, feats.sprays[NONE], NONE},
              {Feat::Spray, normalSpraySplit, feats.NormalSpraySplitCount, NONE},
              {Feat::Spray, rareSpray, feats.sprays[RARE], RARE},
              {Feat::Spray, rareSpraySplit, feats.RareSpraySplitCount, RARE},
              {Feat::Spray, legendarySpray, feats.sprays[LEGENDARY], LEGENDARY},
              {Feat::Skin, rareSkin, feats.skins[RARE], RARE},
              {Feat::Skin, legendarySkin, feats.skins[LEGENDARY], LEGENDARY}});
  ask(goals,
      {.stage = clearWorld,
       .challenge = clearChallengeWorld,
       .defenceRound = clearDefence,
       .boss = clearSummonID,
       .league = clearLeague,
       .summon = clearSummonRank,
       .conquest = clearConquest},
      feats);
  ask(goals, {{Feat::Amount, gold, feats.gold},
              {Feat::Amount, chip, feats.chip},
              {Feat::Amount, ballOpen, feats.BallOpen},
              {Feat::Amount, ballSuperOpen, feats.BallSuperOpen},
              {Feat::Amount, leagueBoxOpen, feats.LeagueBoxOpen},
              {Feat::Amount, attendance, feats.TotalAttendance},
              {Feat::Amount, supplyBoxBreak, feats.SupplyBreak},
              {Feat::Amount, superModMix, feats.ModCombineCount},
              {Feat::Amount, heroMix, feats.HeroCombineCount},
              {Feat::Amount, legendaryItemMix, feats.ItemCombineCount},
              {Feat::Amount, overClockFail, feats.OverclockFail},
              {Feat::Amount, modResearch, feats.ModResearchCount},
              {Feat::Amount, itemResearch, feats.ItemResearchCount},
              {Feat::Amount, exploration, feats.TotalExplorationCount},
              {Feat::Amount, explorationHistory, feats.HistoryExplorationCount},
              {Feat::Amount, explorationMyth, feats.MythologyExplorationCount},
              {Feat::Amount, explorationLiterature, feats.LiteratureExplorationCount}});
  return goals;
}

bool ClickSchoolScript::IsComplete() const { return areReached(progress(UserRecord::Instance()->feats())); }

bool ClickSchoolScript::IsNextID(int lesson) const { return std::ranges::count(nextIDs, lesson) > 0; }
