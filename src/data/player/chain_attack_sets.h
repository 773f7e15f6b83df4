// Which sets of heroes a line-up can chain with, and which of them it keeps when it changes. A set is stored as three
// unit ids, "4,5,0", with 0 for an empty place.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "data/player/lineup_manager.h"
#include "engine/base/ref.h"

struct ChainAttackSets {
  using Set = std::array<engine::SharedRef<HeroData>, LineupManager::chainMax>;  // first, second, finish

  // All triples, then the pairs, then those who strike alone.
  static std::vector<Set> MakeChainAttackSetList(const LineupManager::Heroes& lineup);
  static std::string GetFirstChainAttackSet(const LineupManager::Heroes& lineup);
  static bool IsUsedSet(const Set& set, const LineupManager::Ids& stored);
  // The stored set, unless an empty place of it can be filled by now.
  static std::string GetNewChainAttackSet(LineupManager::KIND kind);
  // What the line-up is to have once a hero has taken another's slot.
  static std::string GetNewChainAttackSet(LineupManager::KIND kind, int slot_index, int old_hero_id, int new_hero_id);
  // Chooses anew for all line-ups, and tells the server.
  static void SetAllChainAttackers();
  static LineupManager::Ids idsOf(const Set& set);
};
