#include "lobby/board/goals_board.h"

#include <array>

#include "core/tables/lang.h"
#include "core/ui/ui_define.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"
#include "research/research_script.h"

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
  return {fought >= firstBattles, UIDefine::TEXT_WITH_COUNT(Lang::MSG(mode), firstBattles)};
}

Goals heroGoals(int rank, int tech) {
  return {Goal{rank >= grownLevel, Lang::MSG("GOALS_RANK_10")}, Goal{tech >= grownLevel, Lang::MSG("GOALS_TECH_10")}};
}

Goals researchGoals() {
  const UserRecord& record = *UserRecord::Instance();
  if (!areResearched(firstHeroResearch, laterHeroResearch - 1))
    return {battles("RECORD_WORLD", record.TotalWorld), battles("RECORD_LEAGUE", record.TotalLeague),
            researchPair(firstHeroResearch), researchPair(firstHeroResearch + 2)};
  if (areResearched(laterHeroResearch, lastHeroResearch)) return {Goal{false, Lang::MSG("GOALS_NONE")}};
  return {researchPair(laterHeroResearch), researchPair(laterHeroResearch + 2), researchPair(laterHeroResearch + 4)};
}

}  // namespace

void GoalStatus::SetData(bool complete, const std::string& desc) {
  object().setActive(!desc.empty());
  Desc->setText(desc);
  CheckSign->setActive(complete);
}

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
  const bool hasGrown = heroRankHigh >= grownLevel && heroTechHigh >= grownLevel;
  Complete = hasGrown && areResearched(firstHeroResearch, lastHeroResearch);
  const Goals goals = hasGrown ? researchGoals() : heroGoals(heroRankHigh, heroTechHigh);
  const std::array rows{GoalStatus0, GoalStatus1, GoalStatus2, GoalStatus3};
  for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->SetData(goals[i].done, goals[i].text);
}
