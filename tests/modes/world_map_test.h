// Fixture for a player who has opened the world map from the lobby.
#pragma once

#include "app/game_master.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "lobby/ui_view_manager.h"
#include "modes/campaign/world/world_view.h"
#include "screen_test.h"

struct WorldMapTest : ScreenTest {
  // `completed`: number of completed stages.
  void open(int completed = 0, const Preparation& preparation = {}) {
    enterLobby(prepared::stagesCompleted(completed) + preparation);
    go("Battles/World");
  }

  static WorldView& world() { return *engine::findFirst<WorldView>(engine::SceneObject::Search::All); }
  static HeroLineupController& startPanel() { return *world().heroLineupController; }
  static GameMaster& master() { return *GameMaster::Instance(); }
};
