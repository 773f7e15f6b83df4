#include "data/player/chain_attack_sets.h"

#include <algorithm>

#include "core/base/id_list.h"
#include "data/player/chain_attack.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_requests.h"

using Heroes = LineupManager::Heroes;
using Ids = LineupManager::Ids;

namespace {

Heroes fitFor(Unit::CHAIN_KIND place, Heroes lineup) {
  std::erase_if(lineup, [place](const auto& hero) {
    return !hero || hero->Rank < ChainAttack::leastRank || hero->UNIT_SCRIPT->chain_kind != place;
  });
  return lineup;
}

Ids defaultOf(const Heroes& lineup) {
  const auto sets = ChainAttackSets::MakeChainAttackSetList(lineup);
  return ChainAttackSets::idsOf(sets.empty() ? ChainAttackSets::Set() : sets.front());
}

// Returns the stored set, unless the other one fills a place that is empty in it.
const Ids& fullerOf(const Ids& stored, const Ids& other) {
  const auto fills = [&](std::size_t place) { return stored.at(place) == 0 && other.at(place) != 0; };
  return stored.at(0) == 0 || fills(1) || fills(2) ? other : stored;
}

}  // namespace

Ids ChainAttackSets::idsOf(const Set& set) {
  Ids ids;
  for (const auto& hero : set) ids.push_back(hero ? hero->ID() : 0);
  return ids;
}

std::vector<ChainAttackSets::Set> ChainAttackSets::MakeChainAttackSetList(const Heroes& lineup) {
  using enum Unit::CHAIN_KIND;
  const Heroes firsts = fitFor(FIRST, lineup), seconds = fitFor(SECOND, lineup), finishers = fitFor(FINISH, lineup);
  std::vector<Set> sets;
  for (const auto& first : firsts)
    for (const auto& second : seconds)
      for (const auto& finish : finishers) sets.push_back({first, second, finish});
  for (const auto& first : firsts)
    for (const auto& second : seconds) sets.push_back({first, second, nullptr});
  for (const auto& first : firsts) sets.push_back({first, nullptr, nullptr});
  return sets;
}

std::string ChainAttackSets::GetFirstChainAttackSet(const Heroes& lineup) { return joinIds(defaultOf(lineup)); }

bool ChainAttackSets::IsUsedSet(const Set& set, const Ids& stored) { return idsOf(set) == stored; }

std::string ChainAttackSets::GetNewChainAttackSet(LineupManager::KIND kind) {
  const LineupManager& lineups = *LineupManager::Instance();
  return joinIds(fullerOf(lineups.GetChainAttackers(kind), defaultOf(lineups.GetLineup(kind, true))));
}

std::string ChainAttackSets::GetNewChainAttackSet(LineupManager::KIND kind, int slot_index, int old_hero_id,
                                                  int new_hero_id) {
  const LineupManager& lineups = *LineupManager::Instance();
  const Ids stored = lineups.GetChainAttackers(kind);
  Heroes lineup = lineups.GetLineup(kind, false);
  const bool changesPlaces = lineups.GetLineupIndex(kind, new_hero_id) >= 0;
  if (!changesPlaces) lineup.at(std::size_t(slot_index)) = HeroData::GET(new_hero_id);
  const bool attackerLeaves = !changesPlaces && std::ranges::count(stored, old_hero_id) > 0;
  return joinIds(attackerLeaves ? defaultOf(lineup) : fullerOf(stored, defaultOf(lineup)));
}

void ChainAttackSets::SetAllChainAttackers() {
  ChainAttack sets;
  for (int number = 0; number < LineupManager::MAX; ++number) {
    const auto kind = LineupManager::KIND(number);
    sets.of(kind) = kind <= LineupManager::CONQUEST ? GetNewChainAttackSet(kind) : LineupManager::noChainAttack;
  }
  HeroSetAllChainAttack::Request(sets);
}
