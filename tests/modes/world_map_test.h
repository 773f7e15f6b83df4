// A player who has opened the world map from the lobby.
#pragma once

#include "app/game_master.h"
#include "core/ui/ui_view_manager.h"
#include "engine/ui/press.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "modes/campaign/world/world_view.h"
#include "online_test.h"

struct WorldMapTest : OnlineTest {
  // With the first stages completed.
  void open(int completed = 0, const std::function<void(Account&)>& prepare = {}) {
    logIn("Rowan", [&](Account& account) {
      for (int id = 1; id <= completed; ++id) account.stage(id).stage_now = StageDataScript::GET(id)->SubStageCount + 1;
      if (prepare) prepare(account);
    });
    ASSERT_TRUE(engine::loadScene("UIFlow"));
    settle();
    app->runFor(0.5f);
    go("Battles/World");
  }
  void go(const std::string& button, float seconds = 0.7f) {
    ASSERT_EQ(engine::press(button), "");
    settle();
    app->runFor(seconds);
  }

  static WorldView& world() { return *engine::findFirst<WorldView>(engine::SceneObject::Search::All); }
  static HeroLineupController& startPanel() { return *world().heroLineupController; }
  static GameMaster& master() { return *GameMaster::Instance(); }
};
