// A game with all its content, and helpers for loading scenes.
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

  // Loads a scene completely: waits until the loading panel has closed.
  void load(GameMaster::SceneType type, int stage = 0) {
    master->SelectedStageID = stage;
    master->SelectedStageNow = 1;
    master->LoadScene(type);
    arrive();
  }
  // Sets the battle mode without loading a scene.
  void setMode(GameMaster::SceneType type) {
    master->LoadedScene = type;
    master->handOverMode();
  }
  void arrive() {
    app->frames(2);  // the panel opens one frame after LoadingPanelDark
    EXPECT_TRUE(app->runUntil([this] { return !master->LoadingPanel->active(); }));
  }

  engine::Ref<GameMaster> master;
};
