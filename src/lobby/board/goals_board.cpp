#include "lobby/board/goals_board.h"

#include <algorithm>
#include <array>

#include "core/tables/lang.h"
#include "core/tables/text_numbers.h"
#include "core/ui/ui_define.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "research/research_script.h"

using namespace engine;

REGISTER(GoalStatus)
REGISTER(GoalsBoard)

namespace {

constexpr int grownLevel = 10, firstBattles = 10;
const TextNumber grown("grownLevel", grownLevel);
// Ids of research goals; each pair forms one goal of the board.
constexpr int firstHeroes = 501, laterHeroes = 505, lastHero = 510;

struct Goal {
  bool done = false;
  std::string text;
};
using Goals = std::array<Goal, 4>;  // by row of the board

// A hero whom the player has from a ball counts, too, as the research no longer offers that hero.
bool areDone(int first, int last) {
  for (int id = first; id <= last; ++id)
    if (const TableRow<ResearchScript> goal = ResearchScript::GET(id); !goal || !goal->isDone()) return false;
  return true;
}

std::string heroOf(int research) {
  const TableRow<ResearchScript> goal = ResearchScript::GET(research);
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(goal ? goal->Reward : 0);
  return unit ? unit->name : "";
}

Goal pairOfHeroes(int first) {
  return {areDone(first, first + 1), format(Lang::MSG("GOALS_RESEARCH_HERO"), heroOf(first), heroOf(first + 1))};
}

Goal battles(const char* mode, int fought) {
  return {fought >= firstBattles, UIDefine::TEXT_WITH_COUNT(Lang::MSG(mode), firstBattles)};
}

Goals goalsOfResearch() {
  const UserRecord& record = *UserRecord::Instance();
  if (!areDone(firstHeroes, laterHeroes - 1))
    return {battles("RECORD_WORLD", record.TotalWorld), battles("RECORD_LEAGUE", record.TotalLeague),
            pairOfHeroes(firstHeroes), pairOfHeroes(firstHeroes + 2)};
  if (areDone(laterHeroes, lastHero)) return {Goal{false, Lang::MSG("GOALS_NONE")}};
  return {pairOfHeroes(laterHeroes), pairOfHeroes(laterHeroes + 2), pairOfHeroes(laterHeroes + 4)};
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
  for (const SharedRef<HeroData>& hero : HeroData::GET_HERO_DATAS()) {
    heroRankHigh = std::max(heroRankHigh, hero->Rank);
    heroTechHigh = std::max(heroTechHigh, hero->Tech);
  }
  const Goal rank{heroRankHigh >= grownLevel, Lang::MSG("GOALS_RANK_10")};
  const Goal tech{heroTechHigh >= grownLevel, Lang::MSG("GOALS_TECH_10")};
  const bool hasGrown = rank.done && tech.done;
  Complete = hasGrown && areDone(firstHeroes, lastHero);
  const Goals goals = hasGrown ? goalsOfResearch() : Goals{rank, tech};
  const std::array rows{GoalStatus0, GoalStatus1, GoalStatus2, GoalStatus3};
  for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->SetData(goals[i].done, goals[i].text);
}
