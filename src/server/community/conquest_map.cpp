/*
 * Keeps the progress, lock and signal of each stage of a conquest. placeOf() turns a stage's id
 * into an index that serves both stages_ and givers_, which run in parallel. Locks follow from
 * progress, so whatever sets progress ends with update(), which works out the locks again and
 * drops the signals of conquered stages.
 */
#include "server/community/conquest_map.h"

#include <algorithm>

#include "core/base/id_list.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/conquest/untouched_stage.h"
#include "rules/battles.h"
#include "rules/errors.h"
#include "server/game_tables.h"
#include "server/refusal.h"

using Stage = ConquestGameData::Stage;

namespace {

constexpr int wholeBoss = 100;  // percent

}  // namespace

ConquestMap::ConquestMap(const GameTables& tables, int grade) : tables_(tables) {
  for (const ConquestScript& row : tables.conquest)
    stages_.push_back(conquest::untouchedStage(row, grade,
                                               {.boss = [&](int id) { return tables.summons.find(id); },
                                                .unit = [&](int id) { return tables.units.find(id); }}));
  givers_.resize(stages_.size());
  update();
}

std::size_t ConquestMap::placeOf(int id) const {
  const auto found = std::ranges::find(stages_, id, &Stage::id);
  // rowOf() is asked only about an id that is among the stages. A row of kind None is refused like
  // an unknown id.
  require(found != stages_.end() && rowOf(id).stage_kind != ConquestScript::None, Error::BadRequest);
  return std::size_t(found - stages_.begin());
}

const Stage& ConquestMap::stage(int id) const { return stages_[placeOf(id)]; }

const ConquestScript& ConquestMap::rowOf(int id) const { return tables_.conquest.named(id); }

bool ConquestMap::isConquered(int id) const { return stage(id).progress >= rowOf(id).goal(); }

int ConquestMap::conquered() const {
  return int(std::ranges::count_if(stages_, [this](const Stage& stage) { return isConquered(stage.id); }));
}

// A conquered stage opens the next four. A boss stage needs both stages before it, and the throne needs the boss stage
// before it.
bool ConquestMap::isOpen(std::size_t place) const {
  const auto countBefore = [&](std::size_t span) {
    std::size_t count = 0;
    // std::min keeps the unsigned index from wrapping below 0. With a span of 4, place 6 looks at
    // places 2 to 5, and place 1 only at place 0.
    for (std::size_t i = place - std::min(span, place); i < place; ++i) count += isConquered(stages_[i].id);
    return count;
  };
  const int id = stages_[place].id;
  if (id == conquest::throne) return countBefore(1) == 1;
  if (rowOf(id).stage_kind == ConquestScript::BOSS) return countBefore(2) == 2;
  return place < conquest::reach || countBefore(conquest::reach) > 0;
}

// One pass is enough, because isOpen() depends on progress, which this loop does not change.
void ConquestMap::update() {
  for (std::size_t place = 0; place < stages_.size(); ++place) {
    Stage& stage = stages_[place];
    stage.stage_lock = !isOpen(place);
    if (isConquered(stage.id)) endSignal(place);
  }
}

void ConquestMap::endSignal(std::size_t place) {
  stages_[place].signal = ConquestGameData::None;
  givers_[place].clear();
}

void ConquestMap::advance(int id, int progress) {
  Stage& stage = stages_[placeOf(id)];
  // Progress stops at the goal: 8 of 10 plus 5 gives 10.
  stage.progress = std::min(stage.progress + progress, rowOf(id).goal());
  update();
}

void ConquestMap::setBoss(int id, const std::vector<int>& hitPoints, int whole) {
  Stage& stage = stages_[placeOf(id)];
  // The list must not be empty, as its first entry decides the progress. That is replaced, not
  // added to: if bossShareLeft() returns 30, it becomes 70.
  stage.named_hp = joinIds(hitPoints);
  stage.progress = wholeBoss - bossShareLeft(hitPoints.front(), whole);
  update();
}

// Gives a stage a member's signal, in place of the member's last one. A stage that has a signal keeps it.
void ConquestMap::mark(const std::string& member, int id, ConquestGameData::SignalKind kind) {
  require(kind == ConquestGameData::Battle || kind == ConquestGameData::Help, Error::BadRequest);
  Stage& stage = stages_[placeOf(id)];
  if (stage.signal != ConquestGameData::None || isConquered(id)) return;
  // This follows the tests, so that an ignored mark leaves the member's earlier signal alone, and
  // precedes the new entry, which unmark() would otherwise clear.
  unmark(member);
  stage.signal = kind;
  givers_[placeOf(id)] = member;
}

void ConquestMap::unmark(const std::string& member) {
  for (std::size_t place = 0; place < stages_.size(); ++place)
    if (givers_[place] == member) endSignal(place);
}
