// The screens of heroes and of their mods. So far only how to ask them for something.
#pragma once

#include <string>

#include "data/player/lineup_manager.h"

class HeroBookView {
 public:
  struct InitData {
    int HeroID = 0;                                       // 0: none
    LineupManager::KIND LineupKind = LineupManager::MAX;  // MAX: none
    bool MainToHero = false;                              // from the lobby: the hero who was shown last
    FIELDS(HeroID, LineupKind, MainToHero)
  };
  static std::string BuildInitData(int heroId, LineupManager::KIND kind, bool fromLobby);

  // Each so much tech opens another slot for a mod.
  static constexpr int REQ_MOD_TECH = 10;
  static bool IsModSlotOpen(int slot, int tech) { return tech >= slot * REQ_MOD_TECH; }
};

class ModView {
 public:
  static std::string BuildInitData(int hero_id, int mod_index);
};
