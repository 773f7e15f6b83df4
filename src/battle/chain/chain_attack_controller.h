// Chooses the three heroes of a chain attack. So far every line-up keeps the ones it has.
#pragma once

#include <string>

#include "data/player/lineup_manager.h"
#include "lobby/not_yet.h"

class ChainAttackController {
 public:
  // Opens the chooser.
  static void SetChainAttackSet(LineupManager::KIND) { TellNotYetWritten(); }
  // What the line-up is to have once a hero has taken another's slot.
  static std::string GetNewChainAttackSet(LineupManager::KIND kind, int /*slot_index*/, int /*old_hero_id*/,
                                          int /*new_hero_id*/) {
    return LineupManager::Instance()->GetChainAttack(kind);
  }
  // Chooses anew for all line-ups, and tells the server.
  static void SetAllChainAttackers();
};
