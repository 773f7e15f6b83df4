// Finds the sets of heroes in a line-up that can perform a chain attack, and chooses the set when the line-up changes.
// A set is stored as three unit ids, "4,5,0", with 0 for an empty place.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "data/player/lineup_manager.h"
#include "engine/base/ref.h"

struct ChainAttackSets {
  using Set = std::array<engine::SharedRef<HeroData>, LineupManager::chainMax>;  // first, second, finish

  // Returns all sets of three heroes, then those of two, then those of one.
  static std::vector<Set> MakeChainAttackSetList(const LineupManager::Heroes& lineup);
  static std::string GetFirstChainAttackSet(const LineupManager::Heroes& lineup);
  static bool IsUsedSet(const Set& set, const LineupManager::Ids& stored);
  // Returns the stored set, or the default set if that fills an empty place.
  static std::string GetNewChainAttackSet(LineupManager::KIND kind);
  // Returns the set for the line-up in which one hero replaces another.
  static std::string GetNewChainAttackSet(LineupManager::KIND kind, int slot_index, int old_hero_id, int new_hero_id);
  // Updates the sets of all line-ups, and sends them to the server. COMPETITION and PLUG get none.
  static void SetAllChainAttackers();
  static LineupManager::Ids idsOf(const Set& set);
};
