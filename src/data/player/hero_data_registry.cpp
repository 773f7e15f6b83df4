// The registry of all heroes, and the heroes that are exploring.
#include <algorithm>

#include "data/player/hero_data.h"
#include "engine/base/date.h"
#include "engine/base/number.h"

using engine::Date;

// Shared by all heroes. A slot refers to its hero by ID and not by pointer, so it is looked up in
// the registry when needed.
std::array<HeroData::Exploration, HeroData::EXPLORATION_MAX> HeroData::explorations;

// Creates new objects for all heroes, so a reference kept from before a login no longer leads to
// the hero that GET returns.
void HeroData::INIT(const std::vector<HeroInfo>& hero_info, const HeroWorkInfo& hero_work_info) {
  HEROES_DIC.clear();
  HEROES_LIST.clear();
  for (const TableRow<StageUnitScript>& unit : StageUnitScript::GET_LIST()) {
    if (unit->kind != Unit::KIND::HERO) continue;
    const auto own = std::ranges::find(hero_info, unit->id, &HeroInfo::id);
    // A hero that the server didn't list starts at rank 0 and tech 0 with its default item, and
    // IsOwn stays false.
    const auto hero =
        own == hero_info.end() ? std::make_shared<HeroData>(unit->id, 0, 0) : std::make_shared<HeroData>(*own, true);
    // The map and the list hold the same object, so a change through one is seen through the
    // other.
    HEROES_LIST.push_back(HEROES_DIC[unit->id] = hero);
  }

  // Slots that the server doesn't mention must not keep the heroes of the previous login.
  explorations = {};
  const auto& [heroes, hours, times] =
      std::tie(hero_work_info.exploration_hero, hero_work_info.exploration_hour, hero_work_info.exploration_time);
  // The shortest list sets the limit: with 5 heroes but 4 times, just 4 slots are filled and no
  // index runs past an end.
  const std::size_t slots = std::min({explorations.size(), heroes.size(), hours.size(), times.size()});
  for (std::size_t i = 0; i < slots; ++i) SET_EXPLORATION(int(i), heroes[i], times[i], hours[i]);
}

engine::SharedRef<HeroData> HeroData::GET(int id) {
  const auto hero = HEROES_DIC.find(id);
  return hero == HEROES_DIC.end() ? nullptr : hero->second;
}

// This is also true while the registry is empty, as before the first login.
bool HeroData::OWNS_ALL() {
  return std::ranges::all_of(HEROES_LIST, [](const auto& hero) { return hero->IsOwn; });
}

std::string HeroData::GET_FOCUSING_HERO(const std::string& model) {
  const auto hero = std::ranges::find(HEROES_LIST, model, [](const auto& one) { return one->UNIT_SCRIPT->focus; });
  return hero == HEROES_LIST.end() ? "" : (*hero)->UNIT_SCRIPT->name;
}

// One and the same hero has to reach both levels. A hero of rank 5 and tech 1 and another of rank
// 1 and tech 5 don't fulfil 5 and 5 together.
bool HeroData::CheckHeroRankTech(int rank, int tech) {
  return std::ranges::any_of(
      HEROES_LIST, [rank, tech](const auto& hero) { return hero->IsOwn && hero->Rank >= rank && hero->Tech >= tech; });
}

void HeroData::SET_EXPLORATION(int index, int hero_id, const std::string& time, int exploration_hour) {
  // An end time that can't be parsed becomes 0, so the exploration counts as over. An index
  // outside the slots makes at() throw.
  explorations.at(std::size_t(index)) = {hero_id, exploration_hour, engine::parseLong(time).value_or(0)};
}

int HeroData::GET_EXPLORATION_COUNT() {
  return int(std::ranges::count_if(explorations, [](const Exploration& one) { return one.hero > 0; }));
}

int HeroData::GET_EXPLORATION_COUNT_AT_RACE(Unit::RACE race) {
  return int(std::ranges::count_if(explorations, [race](const Exploration& one) { return one.isOf(race); }));
}

// An ID that isn't in the registry belongs to no race, which leaves out free slots too.
bool HeroData::Exploration::isOf(Unit::RACE race) const {
  const engine::SharedRef<HeroData> who = GET(hero);
  return who && who->UNIT_SCRIPT->race == race;
}

double HeroData::GET_EXPLORATION_REMAIN_TIME(int index) {
  const Exploration& exploration = explorations.at(std::size_t(index));
  // The planned length is the upper limit, in case the local clock is slow: 4 hours never show
  // more than 14400 seconds. A free slot has the end 0 and gives a negative number.
  return std::min(double(exploration.end) - Date::utcNow().toUnix(), exploration.hours * 3600.0);
}

double HeroData::GET_EXPLORATION_REMAIN_TIME_AT_RACE(Unit::RACE race) {
  const auto first = std::ranges::find_if(explorations, [race](const Exploration& one) { return one.isOf(race); });
  if (first == explorations.end()) return -1;
  return std::max(GET_EXPLORATION_REMAIN_TIME(int(first - explorations.begin())), 0.0);
}

// The test for IDs above 0 keeps a hero whose own ID is 0 from matching the free slots.
int HeroData::explorationSlot() const {
  const auto slot =
      std::ranges::find_if(explorations, [this](const Exploration& one) { return one.hero > 0 && one.hero == ID(); });
  return slot == explorations.end() ? -1 : int(slot - explorations.begin());
}
bool HeroData::IsWork() const { return explorationSlot() >= 0; }
// A hero stays in its slot after the end, so IsWork remains true until the slot is overwritten.
// Testing it first also keeps the slot -1 away from the lookup, where at() would throw.
bool HeroData::IsWorkEnd() const { return IsWork() && GET_EXPLORATION_REMAIN_TIME(explorationSlot()) < 0; }
