#include "lobby/board/goals_board.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "core/tables/lang.h"
#include "core/tables/text_numbers.h"
#include "data/player/feats.h"
#include "data/player/follow_account.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_book_view.h"
#include "lobby/main_views.h"
#include "lobby/ui_view_manager.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "research/research_panel.h"
#include "rules/grades.h"

using namespace engine;

REGISTER(GoalStatus)
REGISTER(GoalsBoard)

namespace {

constexpr int grownLevel = 10;
const TextNumber grown("grownLevel", grownLevel);
constexpr int firstHeroResearch = 501, lastHeroResearch = 510;

struct Goal {
  bool done = false;
  std::string text;
  std::function<void()> go{};
};
using Goals = std::vector<Goal>;  // at most as many as there are rows
constexpr std::size_t rows = 4;
constexpr int roundsOfAGoal = 10;  // of the defence

std::function<void()> to(View view, const std::string& data = "") {
  return [=] { UIViewManager::Instance()->PushView(view, data); };
}

std::string withCount(const std::string& text, int reached, int needed) {
  return format("{0} {1:#,##0}/{2:#,##0}", text, reached, needed);
}

// A hero who is grown in one way may lack the other.
Goal growth(const char* key, int HeroData::* level) {
  const auto& heroes = HeroData::GET_HERO_DATAS();
  if (heroes.empty()) return {false, Lang::MSG(key)};
  const HeroData& best = **std::ranges::max_element(heroes, {}, [level](const auto& hero) { return (*hero).*level; });
  const int reached = std::min(best.*level, grownLevel);
  return {reached == grownLevel, format("{0} ({1}/{2})", Lang::MSG(key), reached, grownLevel),
          to(View::hero, HeroBookView::BuildInitData(best.ID(), LineupManager::MAX, true))};
}

// The heroes that the research brings.

std::string wordsFor(const Progress& deed) {
  const auto battles = [&deed](const char* mode) {
    return withCount(format(Lang::MSG("BATTLES_IN_MODE"), Lang::MSG(mode)), deed.reached, deed.needed);
  };
  switch (deed.what) {
    case Feat::World: return battles("RECORD_WORLD");
    case Feat::League: return battles("RECORD_LEAGUE");
    case Feat::Summon: return battles("RECORD_SUMMON");
    case Feat::Defence: return battles("RECORD_DEFENCE");
    case Feat::DefenceRound:
      return withCount(Lang::MSG("RECORD_DEFENCE") + " · " + Lang::MSG("ROUND"), deed.reached, deed.needed);
    case Feat::Sync: return withCount(Lang::MSG("Sync"), deed.reached, deed.needed);
    default: return Lang::MSG("RESEARCH");
  }
}

// What is still to be done comes before what it costs, and the sync before all that the research doesn't show yet.
std::string nextStepTo(const ResearchScript& goal) {
  const bool isListed = ResearchPanel::isListed(goal);
  for (const Progress& deed : goal.progress(UserRecord::Instance()->feats()))
    if (!deed.isReached() && (isListed || deed.what == Feat::Sync))
      return deed.what == Feat::Stage ? format(Lang::MSG("GOALS_STORY"), goal.ClearWorld) : wordsFor(deed);
  for (const ResearchScript::Payment& price : goal.payments())
    if (price.held < price.needed) return withCount(Lang::MSG(price.key), price.held, price.needed);
  return "";
}

// The dearer they are, the more is asked for them.
Goals nextHeroes(std::size_t most) {
  std::vector<TableRow<ResearchScript>> wanted;
  for (int id = firstHeroResearch; id <= lastHeroResearch; ++id)
    if (const TableRow<ResearchScript> goal = ResearchScript::GET(id);
        goal && StageUnitScript::GET(goal->Reward) && !goal->isDone())
      wanted.push_back(goal);
  std::ranges::stable_sort(wanted, {}, [](const auto& goal) { return std::pair(goal->Gold, goal->ClearWorld); });
  wanted.resize(std::min(wanted.size(), most));

  Goals goals;
  for (const TableRow<ResearchScript>& goal : wanted) {
    const std::string step = nextStepTo(*goal), &hero = StageUnitScript::GET(goal->Reward)->name;
    goals.push_back({step.empty(), format(Lang::MSG(step.empty() ? "GOALS_HERO_READY" : "GOALS_HERO"), hero, step),
                     ResearchPanel::isListed(*goal) ? to(View::research, nameOf(ResearchScript::HERO)) : nullptr});
  }
  return goals;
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
  const auto add = [&goals](const std::string& next, const std::function<void()>& way) {
    if (!next.empty()) goals.push_back({false, next, way});
  };
  const auto toIsland = [] { findFirst<MainViews>()->OnClickWarIslandButton(); };
  add(nextInTheWorld(), to(View::world));
  add(nextRaid(), toIsland);
  add(nextRound(), toIsland);
  add(nextLeagueGrade(), to(View::league));
  return goals;
}

Goals nextGoals() {
  Goals goals{growth("GOALS_RANK_10", &HeroData::Rank), growth("GOALS_TECH_10", &HeroData::Tech)};
  if (std::ranges::all_of(goals, &Goal::done)) goals.clear();
  std::ranges::move(nextHeroes(rows - goals.size()), std::back_inserter(goals));
  return goals.empty() ? modeGoals() : goals;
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
  goals.resize(rows);
  const std::array<Ref<GoalStatus>, rows> board{GoalStatus0, GoalStatus1, GoalStatus2, GoalStatus3};
  for (std::size_t i = 0; i < rows; ++i) board[i]->SetData(goals[i].done, goals[i].text, goals[i].go);
}
