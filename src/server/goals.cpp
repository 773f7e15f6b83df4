#include "server/goals.h"

#include "rules/grades.h"
#include "server/account.h"
#include "server/game_tables.h"

namespace {

// What is asked, and what the player has.
using Counts = std::initializer_list<std::pair<int, int>>;
bool areMet(Counts counts) {
  return std::ranges::all_of(counts, [](const auto& count) { return count.second >= count.first; });
}

// The highest of the grades that are asked for; "0" asks for none.
template <class Letters>
int highest(const Letters& letters, const std::vector<std::string>& grades) {
  int found = 0;
  for (std::size_t grade = 0; grade < letters.size(); ++grade)
    if (holds(grades, letters[grade])) found = int(grade);
  return found;
}

// What lessons and research ask alike.
struct Feats {
  int stage, challenge, boss, defenceRound;  // challenge 103: the third
  std::vector<std::string> league, summon, conquest;
};
bool hasDone(const Account& account, const Feats& feats, const GameTables& tables) {
  const RecordInfo& record = account.record_info;
  const auto boss = record.SummondRankList.find(feats.boss);
  return (feats.stage <= 0 || account.hasCleared(tables, feats.stage)) &&
         (feats.challenge <= 0 || account.hasMastered(feats.challenge - 100)) &&
         areMet({{feats.defenceRound, record.TotalDefenceRound},
                 {highest(conquestGrades, feats.league), record.TotalLeagueRank},
                 {highest(conquestGrades, feats.conquest), record.TotalConquestRank},
                 {feats.boss > 0 ? highest(summonGrades, feats.summon) : 0,
                  boss == record.SummondRankList.end() ? 0 : boss->second}});
}

// Each counts once, however many copies there are.
bool ownsEnough(const Account& account, const ClickSchoolScript& lesson, const GameTables& tables) {
  const auto kinds = [](const auto& rows, const auto& fits) { return int(std::ranges::count_if(rows, fits)); };
  const auto stocked = [&](const auto& rows, const std::vector<OwnedInfo>& owned, UIDefine::RANK rank) {
    return kinds(rows, [&](const auto& row) { return row.Rank == rank && Account::count(owned, row.ID) > 0; });
  };
  const auto mods = [&](UIDefine::RANK rank) { return stocked(tables.mods, account.mod_info, rank); };
  const auto items = [&](UIDefine::RANK rank) { return stocked(tables.items, account.item_info, rank); };
  const auto sprays = [&](UIDefine::RANK rank) { return stocked(tables.sprays, account.spray_info, rank); };
  const auto skins = [&](UIDefine::RANK rank) {
    return kinds(tables.skins, [&](const auto& row) { return row.Rank == rank && holds(account.skin_list, row.ID); });
  };
  const int legendaryItems = kinds(tables.items, [&](const ItemScript& row) {
    return row.Rank == UIDefine::LEGENDARY && Account::count(account.item_info, row.ID) > 0 &&
           (lesson.legendaryItemGrade == 0 || row.Grade == lesson.legendaryItemGrade);
  });
  return areMet({{lesson.normalMod, mods(UIDefine::NONE)},
                 {lesson.rareMod, mods(UIDefine::RARE)},
                 {lesson.legendaryMod, mods(UIDefine::LEGENDARY)},
                 {lesson.superMod, mods(UIDefine::SUPER)},
                 {lesson.normalItem, items(UIDefine::NONE)},
                 {lesson.rareItem, items(UIDefine::RARE)},
                 {lesson.legendaryItem, legendaryItems},
                 {lesson.normalSpray, sprays(UIDefine::NONE)},
                 {lesson.rareSpray, sprays(UIDefine::RARE)},
                 {lesson.legendarySpray, sprays(UIDefine::LEGENDARY)},
                 {lesson.rareSkin, skins(UIDefine::RARE)},
                 {lesson.legendarySkin, skins(UIDefine::LEGENDARY)},
                 {lesson.gold, account.gold},
                 {lesson.chip, account.chip}});
}

bool didEnough(const SchoolInfo& done, const ClickSchoolScript& lesson) {
  return std::ranges::all_of(lesson.getHeroID, [&](int hero) { return holds(done.HeroCollection, hero); }) &&
         areMet({{lesson.ballOpen, done.BallOpen},
                 {lesson.ballSuperOpen, done.BallSuperOpen},
                 {lesson.leagueBoxOpen, done.LeagueBoxOpen},
                 {lesson.attendance, done.TotalAttendance},
                 {lesson.supplyBoxBreak, done.SupplyBreak},
                 {lesson.normalModSplit, done.NormalModSplitCount},
                 {lesson.rareModSplit, done.RareModSplitCount},
                 {lesson.legendaryModSplit, done.LegendaryModSplitCount},
                 {lesson.normalItemSplit, done.NormalItemSplitCount},
                 {lesson.rareItemSplit, done.RareItemSplitCount},
                 {lesson.normalSpraySplit, done.NormalSpraySplitCount},
                 {lesson.rareSpraySplit, done.RareSpraySplitCount},
                 {lesson.superModMix, done.ModCombineCount},
                 {lesson.heroMix, done.HeroCombineCount},
                 {lesson.legendaryItemMix, done.ItemCombineCount},
                 {lesson.overClockFail, done.OverclockFail},
                 {lesson.modResearch, done.ModResearchCount},
                 {lesson.itemResearch, done.ItemResearchCount},
                 {lesson.exploration, done.TotalExplorationCount},
                 {lesson.explorationHistory, done.HistoryExplorationCount},
                 {lesson.explorationMyth, done.MythologyExplorationCount},
                 {lesson.explorationLiterature, done.LiteratureExplorationCount}});
}

int progressOf(const Account& account, MissionScript::KIND kind) {
  const RecordInfo& record = account.record_info;
  switch (kind) {
    case MissionScript::TRADE: return account.ball;
    case MissionScript::WORLD: return record.DailyWorld;
    case MissionScript::WORLD_WIN: return record.DailyWorldWin;
    case MissionScript::LEAGUE: return record.DailyLeague;
    case MissionScript::LEAGUE_WIN: return record.DailyLeagueWin;
    case MissionScript::DEFENCE: return record.DailyDefence;
    case MissionScript::SUMMON: return record.DailySummon;
    case MissionScript::SUMMON_WIN: return record.DailySummonWin;
    default: return 0;
  }
}

}  // namespace

bool hasReached(const Account& account, const MissionScript& mission) {
  return progressOf(account, mission.Kind) >= mission.Goal;
}

bool hasReached(const Account& account, const ClickSchoolScript& lesson, const GameTables& tables) {
  const Feats feats{lesson.clearWorld,  lesson.clearChallengeWorld, lesson.clearSummonID, lesson.clearDefence,
                    lesson.clearLeague, lesson.clearSummonRank,     lesson.clearConquest};
  return hasDone(account, feats, tables) && ownsEnough(account, lesson, tables) &&
         didEnough(account.school_record_info, lesson);
}

// Nobody counts the missions and the hidden stages of a conquest yet.
bool hasReached(const Account& account, const ResearchScript& goal, const GameTables& tables) {
  const RecordInfo& record = account.record_info;
  const Feats feats{goal.ClearWorld,    goal.ClearChallengeWorld, goal.ClearSummonID,  goal.ClearDefence,
                    {goal.ClearLeague}, {goal.ClearSummon},       {goal.ClearConquest}};
  return hasDone(account, feats, tables) && areMet({{goal.Sync, UserData::GetSyncRate(account.exp)},
                                                    {goal.TotalWorld, record.TotalWorld + record.TotalWorldChallenge},
                                                    {goal.TotalLeague, record.TotalLeague},
                                                    {goal.TotalLeagueKill, record.TotalLeagueKill},
                                                    {goal.TotalLeagueOne, account.school_record_info.TotalLeagueOne},
                                                    {goal.TotalLeagueBoxOpen, account.school_record_info.LeagueBoxOpen},
                                                    {goal.TotalDefence, record.TotalDefence},
                                                    {goal.TotalSummon, record.TotalSummon},
                                                    {goal.TotalConquest, record.TotalConquest},
                                                    {goal.TotalConquestMission + goal.TotalConquestHidden, 0}});
}
