#include "community/book/book_analytics_view.h"

#include <algorithm>

#include "community/book/book_rows.h"
#include "community/book/review_requests.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "engine/base/format.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "modes/war_island/defence/defence_wave_script.h"

using namespace engine;
using Choices = std::vector<BookAnalyticsView::Choice>;

REGISTER(BookAnalyticsView)

namespace {

constexpr int roundsOfAChoice = 10;

Choices stages() {
  Choices choices;
  for (const TableRow<StageDataScript>& stage : StageDataScript::GET_LIST())
    choices.push_back({stage->Name, int(choices.size()) + 1});
  return choices;
}

Choices challenges() {
  Choices choices;
  for (int level = 0; level <= StageDataScript::CHALLENGE_MAX; ++level)
    choices.push_back({format("{0} {1}%", Lang::MSG(level == 0 ? "Normal" : "CHALLENGE"), 100 + level), level});
  return choices;
}

Choices grades(int lowest) {
  Choices choices;
  for (const char* letter : BookAnalyticsView::GRADE) choices.push_back({format(Lang::MSG("Grade"), letter), lowest++});
  return choices;
}

Choices rounds() {
  Choices choices;
  for (int last = roundsOfAChoice; last <= DefenceWaveScript::GET_LAST_ROUND(); last += roundsOfAChoice) {
    const int first = last - roundsOfAChoice + 1;
    choices.push_back({format("{0} ~ {1}", first, last), first});
  }
  return choices;
}

Choices bosses() {
  Choices choices;
  for (const int id : SummonScript::GET_KEY_ALL()) choices.push_back({StageUnitScript::GET(id)->name, id});
  return choices;
}

int within(const Choices& choices, int index) { return std::max(0, std::min(index, int(choices.size()) - 1)); }

BookAnalyticsView::Choice chosen(const Choices& choices, int index) {
  return choices.empty() ? BookAnalyticsView::Choice() : choices.at(std::size_t(index));
}

// Equal values share a place: 1, 2, 2, 4.
template <class Record>
void rankBy(std::vector<Record>& rows, int Record::* value) {
  for (std::size_t i = 0; i < rows.size(); ++i)
    rows[i].rank = i > 0 && rows[i].*value == rows[i - 1].*value ? rows[i - 1].rank : int(i) + 1;
}

}  // namespace

BookAnalyticsView::Selectors BookAnalyticsView::selectorsOf(Kind kind) {
  switch (kind) {
    case Kind::World: return {stages(), challenges()};
    case Kind::Defence: return {rounds(), {}};
    case Kind::Summon: return {bosses(), grades(1)};
    default: return {grades(0), {}};
  }
}

void BookAnalyticsView::SetData(Kind kind, Category category, int category1, int category2) {
  const Selectors selectors = selectorsOf(kind);
  requestData({.kind = kind,
               .isOfLineups = category == Category::Lineup,
               .category1Index = within(selectors.first, category1),
               .category2Index = within(selectors.second, category2)});
}

void BookAnalyticsView::OnClickCategory(int category) {
  playTouch();
  showCategory(Category(category));
}

void BookAnalyticsView::moveTo(int first, int second) {
  const Selectors selectors = selectorsOf(now.kind);
  if (first != within(selectors.first, first) || second != within(selectors.second, second)) return;
  Query next = now;
  next.category1Index = first;
  next.category2Index = second;
  requestData(next);
}

void BookAnalyticsView::showTitles() {
  BookTable::showTitles();
  const Selectors selectors = selectorsOf(now.kind);
  Category2Panel->setActive(!selectors.second.empty());
  Category1->setText(chosen(selectors.first, now.category1Index).text);
  Category2->setText(chosen(selectors.second, now.category2Index).text);
}

void BookAnalyticsView::requestData(const Query& query) {
  const Selectors selectors = selectorsOf(query.kind);
  const SortKind sort = SortKind(query.sort);
  const int v1 = chosen(selectors.first, query.category1Index).packet;
  const int v2 =
      query.kind == Kind::Defence ? v1 + roundsOfAChoice - 1 : chosen(selectors.second, query.category2Index).packet;
  if (query.isOfLineups)
    AnalyticsHeroLineUpRankList::Request(sort, v1, v2, query.kind, shownBy(&BookAnalyticsView::showLineups, query));
  else
    AnalyticsHeroRankList::Request(sort, v1, v2, query.kind, shownBy(&BookAnalyticsView::showHeroes, query));
}

void BookAnalyticsView::showHeroes(std::vector<AnalyticsHeroData> rows) {
  using Hero = AnalyticsHeroData;
  constexpr std::array bySort{&Hero::vote, &Hero::use_rate, &Hero::win_rate, &Hero::give_damage, &Hero::get_damage};
  book::keepKnownHeroes(rows);
  rankBy(rows, bySort.at(std::size_t(now.sort)));
  listFor(rows.size()).setRows<BookAnalyticsHero>(rows);
}

void BookAnalyticsView::showLineups(std::vector<AnalyticsLineupData> rows) {
  using Lineup = AnalyticsLineupData;
  constexpr std::array bySort{&Lineup::vote, &Lineup::use_rate, &Lineup::win_rate};
  book::keepKnownLineups(rows);
  if (std::size_t(now.sort) < bySort.size()) rankBy(rows, bySort[std::size_t(now.sort)]);
  for (Lineup& row : rows) {
    std::vector<int> chain = splitPlaces(row.chain_attack);
    chain.resize(LineupManager::chainMax);
    std::tie(row.chain1, row.chain2, row.chain3) = std::tuple(chain[0], chain[1], chain[2]);
  }
  listFor(rows.size()).setRows<BookAnalyticsLineup>(rows);
}
