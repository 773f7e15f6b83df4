#include "lobby/board/goals_board.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <tuple>
#include <vector>

#include "core/tables/lang.h"
#include "core/tables/text_numbers.h"
#include "core/tables/written.h"
#include "core/ui/ui_define.h"
#include "data/player/feats.h"
#include "data/player/follow_account.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_book_view.h"
#include "lobby/ui_view_manager.h"
#include "research/research_panel.h"

using namespace engine;

REGISTER(GoalStatus)
REGISTER(GoalsBoard)

namespace {

constexpr int grownLevel = 10, firstBattles = 10;
const TextNumber grown("grownLevel", grownLevel);
// Ids of research goals; each pair forms one goal of the board.
constexpr int firstHeroes = 501, laterHeroes = 505, heroesEnd = 511;

struct Goal {
  bool done = false;
  std::string text;
  std::function<void()> go{};
};
using Goals = std::vector<Goal>;  // the board shows as many as it has rows

std::function<void()> to(View view, const std::string& data = "") {
  return [=] { UIViewManager::Instance()->PushView(view, data); };
}

std::string withCount(const std::string& text, int reached, int needed) {
  return format("{0} {1}/{2}", text, written(reached), written(needed));
}

// Goal to raise a hero's rank or tech to grownLevel. Shows the hero that is the furthest in this one level.
Goal growth(const char* key, int HeroData::* level) {
  const auto& heroes = HeroData::GET_HERO_DATAS();
  if (heroes.empty()) return {false, Lang::MSG(key)};
  const HeroData& best = **std::ranges::max_element(heroes, {}, [level](const auto& hero) { return (*hero).*level; });
  const int reached = std::min(best.*level, grownLevel);
  return {reached == grownLevel, format("{0} ({1}/{2})", Lang::MSG(key), reached, grownLevel),
          to(View::hero, HeroBookView::BuildInitData(best.ID(), LineupManager::MAX, false))};
}

std::string battlesIn(const char* mode, int fought, int needed) {
  return withCount(format(Lang::MSG("BATTLES_IN_MODE"), Lang::MSG(mode)), std::min(fought, needed), needed);
}

// Describes one requirement of a hero from research.
std::string wordsFor(const Progress& deed, const ResearchScript& goal) {
  const auto battles = [&deed](const char* mode) { return battlesIn(mode, deed.reached, deed.needed); };
  switch (deed.what) {
    // No progress is shown: this count includes challenges, the board's other goal for world battles doesn't.
    case Feat::World: return UIDefine::TEXT_WITH_COUNT(Lang::MSG("GOALS_WORLD"), deed.needed);
    case Feat::League: return battles("RECORD_LEAGUE");
    case Feat::Summon: return battles("RECORD_SUMMON");
    case Feat::Defence: return battles("RECORD_DEFENCE");
    case Feat::DefenceRound:
      return withCount(Lang::MSG("RECORD_DEFENCE") + " · " + Lang::MSG("ROUND"), deed.reached, deed.needed);
    case Feat::Stage: return format(Lang::MSG("GOALS_STORY"), goal.ClearWorld);
    case Feat::Sync: return withCount(Lang::MSG("Sync"), deed.reached, deed.needed);
    default: return Lang::MSG("RESEARCH");
  }
}

// Lists what is missing for a research goal: requirements before costs. While the research screen doesn't list the goal
// yet, the only requirement shown is the sync.
std::vector<std::string> stepsTo(const ResearchScript& goal) {
  std::vector<std::string> steps;
  const bool isListed = ResearchPanel::isListed(goal);
  for (const Progress& deed : goal.progress(UserRecord::Instance()->feats()))
    if (!deed.isReached() && (isListed || deed.what == Feat::Sync)) steps.push_back(wordsFor(deed, goal));
  for (const ResearchScript::Payment& price : goal.payments())
    if (price.held < price.needed) steps.push_back(withCount(Lang::MSG(price.key), price.held, price.needed));
  return steps;
}

std::string heroOf(const ResearchScript& goal) {
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(goal.Reward);
  return unit ? unit->name : "";
}

// One goal for two heroes. The second line shows the next step towards the one that the player is nearer to.
Goal pairOfHeroes(const TableRow<ResearchScript>& one, const TableRow<ResearchScript>& other) {
  const std::string text = format(Lang::MSG("GOALS_RESEARCH_HERO"), heroOf(*one), heroOf(*other));
  const auto distance = [](const ResearchScript& goal) {
    return std::tuple(goal.isDone(), !ResearchPanel::isListed(goal), stepsTo(goal).size(), goal.ClearWorld);
  };
  const ResearchScript& nearer = distance(*other) < distance(*one) ? *other : *one;
  if (nearer.isDone()) return {true, text};
  const std::vector<std::string> steps = stepsTo(nearer);
  const std::string next = format(Lang::MSG(steps.empty() ? "GOALS_HERO_READY" : "GOALS_HERO"), heroOf(nearer),
                                  steps.empty() ? "" : steps.front());
  return {false, format("{0}\n<size=14>{1}</size>", text, next),
          ResearchPanel::isListed(nearer) ? to(View::research, nameOf(ResearchScript::HERO)) : nullptr};
}

Goals heroesOfResearch(int first, int end) {
  Goals goals;
  for (int id = first; id < end; id += 2)
    if (const auto one = ResearchScript::GET(id), other = ResearchScript::GET(id + 1); one && other)
      goals.push_back(pairOfHeroes(one, other));
  return goals;
}

Goals nextGoals() {
  const Goals grownHero{growth("GOALS_RANK_10", &HeroData::Rank), growth("GOALS_TECH_10", &HeroData::Tech)};
  if (!std::ranges::all_of(grownHero, &Goal::done)) return grownHero;

  const auto battles = [](const char* mode, int fought, View view) {
    return Goal{fought >= firstBattles, battlesIn(mode, fought, firstBattles), to(view)};
  };
  const UserRecord& record = *UserRecord::Instance();
  Goals goals{battles("RECORD_WORLD", record.TotalWorld, View::world),
              battles("RECORD_LEAGUE", record.TotalLeague, View::league)};
  const Goals heroes = heroesOfResearch(firstHeroes, laterHeroes);
  if (!std::ranges::all_of(heroes, &Goal::done)) {
    std::ranges::copy(heroes, std::back_inserter(goals));
    return goals;
  }

  // The player may have all first heroes, e.g. from balls, before the first battles are fought.
  std::erase_if(goals, &Goal::done);
  const Goals last = heroesOfResearch(laterHeroes, heroesEnd);
  goals.insert(goals.begin(), last.begin(), last.end());
  return std::ranges::all_of(goals, &Goal::done) ? Goals() : goals;
}

}  // namespace

void GoalStatus::SetData(bool complete, const std::string& desc, std::function<void()> way) {
  object().setActive(!desc.empty());
  Desc->setText(desc);
  CheckSign->setActive(complete);
  go = std::move(way);
  Arrow->setActive(bool(go));
}

void GoalStatus::OnClick() {
  if (go) go();
}

void GoalsBoard::onCreated() { followAccount(*this, &GoalsBoard::updateGoals); }

void GoalsBoard::onEnabled() {
  OnUpdateTitleEvent(Lang::MSG("MY_GOALS"));
  updateGoals();
}

void GoalsBoard::updateGoals() {
  if (Complete) return;
  Goals goals = nextGoals();
  Complete = goals.empty();
  if (Complete) goals.push_back({false, Lang::MSG("GOALS_NONE")});
  const std::array rows{GoalStatus0, GoalStatus1, GoalStatus2, GoalStatus3};
  goals.resize(rows.size());
  for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->SetData(goals[i].done, goals[i].text, goals[i].go);
}
