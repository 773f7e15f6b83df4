// The game with all its content, and the scene master that leads through it.
#pragma once

#include "app/game_master.h"
#include "data/player/ui_data_manager.h"
#include "engine/data/packages.h"
#include "engine/scene/world.h"
#include "game_test.h"

struct SceneTest : GameTest {
  SceneTest() {
    engine::addContentFolders();
    UIDataManager::Instance()->Init();
    master = GameMaster::Instance();
  }

  // Whole loads: until the panel is away, which it must be in the end.
  void load(GameMaster::SceneType type, int stage = 0) {
    master->SelectedStageID = stage;
    master->SelectedStageNow = 1;
    master->LoadScene(type);
    arrive();
  }
  // Loads nothing: what stands is from now on a battle of that mode.
  void setMode(GameMaster::SceneType type) {
    master->LoadedScene = type;
    master->handOverMode();
  }
  void arrive() {
    app->frames(2);  // the panel comes after the curtain
    EXPECT_TRUE(app->runUntil([this] { return !master->LoadingPanel->active(); }));
  }

  engine::Ref<GameMaster> master;
};
