#include "lobby/board/goals_board.h"

#include <array>

#include "core/tables/lang.h"
#include "core/ui/ui_define.h"
#include "data/player/follow_account.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "engine/base/format.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "research/research_script.h"
#include "rules/grades.h"

using namespace engine;

REGISTER(GoalStatus)
REGISTER(GoalsBoard)

namespace {

constexpr int grownLevel = 10, firstBattles = 10;
constexpr int firstHeroResearch = 501, laterHeroResearch = 505, lastHeroResearch = 510;  // shown in pairs

struct Goal {
  bool done = false;
  std::string text;
};
using Goals = std::array<Goal, 4>;
constexpr int roundsOfAGoal = 10;  // of the defence

bool areResearched(int first, int last) {
  for (int id = first; id <= last; ++id)
    if (const TableRow<ResearchScript> goal = ResearchScript::GET(id); !goal || !goal->isDone()) return false;
  return true;
}

std::string heroOf(int research) {
  const TableRow<ResearchScript> goal = ResearchScript::GET(research);
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(goal ? goal->Reward : 0);
  return unit ? unit->name : "";
}

Goal researchPair(int first) {
  return {areResearched(first, first + 1), format(Lang::MSG("GOALS_RESEARCH_HERO"), heroOf(first), heroOf(first + 1))};
}

Goal battles(const char* mode, int fought) {
  const std::string name = format(Lang::MSG("BATTLES_IN_MODE"), Lang::MSG(mode));
  return {fought >= firstBattles, UIDefine::TEXT_WITH_COUNT(name, firstBattles)};
}

Goals heroGoals(int rank, int tech) {
  return {Goal{rank >= grownLevel, Lang::MSG("GOALS_RANK_10")}, Goal{tech >= grownLevel, Lang::MSG("GOALS_TECH_10")}};
}

Goals researchGoals() {
  const UserRecord& record = *UserRecord::Instance();
  if (!areResearched(firstHeroResearch, laterHeroResearch - 1))
    return {battles("RECORD_WORLD", record.TotalWorld), battles("RECORD_LEAGUE", record.TotalLeague),
            researchPair(firstHeroResearch), researchPair(firstHeroResearch + 2)};
  return {researchPair(laterHeroResearch), researchPair(laterHeroResearch + 2), researchPair(laterHeroResearch + 4)};
}

// What each mode still holds; empty when that is nothing.

// The chapter's next stage, then the lowest challenge that isn't won in all of them.
std::string nextInTheWorld() {
  const UserData& user = *UserData::Instance();
  const auto& stages = StageDataScript::GET_LIST();
  for (const TableRow<StageDataScript>& stage : stages)
    if (!user.IsCompletedStage(stage->ID)) return format(Lang::MSG("GOALS_STAGE"), stage->Name);
  for (int level = 1; level <= StageDataScript::CHALLENGE_MAX; ++level) {
    const int won = user.GetCompleteChallengeLevelCount(level);
    if (won < int(stages.size())) return format(Lang::MSG("GOALS_CHALLENGE"), level, won, stages.size());
  }
  return "";
}

// Each boss comes on a day of its own.
std::string nextRaid() {
  const auto& bosses = UserRecord::Instance()->SummondRankList;
  const auto& [boss, grade] = *std::ranges::min_element(bosses, {}, [](const auto& each) { return each.second; });
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(boss);
  const TableRow<SummonScript> summon = SummonScript::GET(boss);
  if (!unit || !summon || grade >= highestSummonGrade) return "";
  return format(Lang::MSG("GOALS_RAID"), unit->name, summonGrades[std::size_t(grade) + 1],
                Lang::MSG(format("WEEKDAY_{0}", int(summon->dayWeek))));
}

std::string nextRound() {
  const int held = UserRecord::Instance()->TotalDefenceRound, last = DefenceWaveScript::GET_LAST_ROUND();
  if (held >= last) return "";
  return format(Lang::MSG("GOALS_DEFENCE"), std::min((held / roundsOfAGoal + 1) * roundsOfAGoal, last));
}

// After the best one: the present points are known only once the league was visited.
std::string nextLeagueGrade() {
  const auto next = std::size_t(UserRecord::Instance()->TotalLeagueRank) + 1;
  return next < leagueGrades.size() ? format(Lang::MSG("GOALS_LEAGUE"), leagueGrades[next]) : "";
}

Goals modeGoals() {
  Goals goals;
  std::size_t row = 0;
  for (const std::string& next : {nextInTheWorld(), nextRaid(), nextRound(), nextLeagueGrade()})
    if (!next.empty()) goals[row++].text = next;
  return goals;
}

Goals nextGoals(int rank, int tech) {
  if (rank < grownLevel || tech < grownLevel) return heroGoals(rank, tech);
  return areResearched(firstHeroResearch, lastHeroResearch) ? modeGoals() : researchGoals();
}

}  // namespace

void GoalStatus::SetData(bool complete, const std::string& desc) {
  object().setActive(!desc.empty());
  Desc->setText(desc);
  CheckSign->setActive(complete);
}

void GoalsBoard::onCreated() { followAccount(*this, &GoalsBoard::updateGoals); }

void GoalsBoard::onEnabled() {
  OnUpdateTitleEvent(Lang::MSG("MY_GOALS"));
  updateGoals();
}

void GoalsBoard::updateGoals() {
  if (Complete) return;
  for (const std::shared_ptr<HeroData>& hero : HeroData::GET_HERO_DATAS()) {
    heroRankHigh = std::max<int>(heroRankHigh, hero->Rank);
    heroTechHigh = std::max<int>(heroTechHigh, hero->Tech);
  }
  Goals goals = nextGoals(heroRankHigh, heroTechHigh);
  Complete = goals.front().text.empty();
  if (Complete) goals.front().text = Lang::MSG("GOALS_NONE");
  const std::array rows{GoalStatus0, GoalStatus1, GoalStatus2, GoalStatus3};
  for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->SetData(goals[i].done, goals[i].text);
}
