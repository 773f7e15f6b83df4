/*
 * Sends the game master from scene to scene and checks which scene opens, what is kept and what is
 * refused. Most tests call load() and look at the result. Those that watch or disturb a load start
 * it with SceneToUIFlow() or LoadScene(), step the frames themselves and may finish with arrive().
 * Whether a scene was loaded again can't be seen from its name, so the identity of its root object
 * is compared.
 */
#include "app/loading_scene_prefab.h"
#include "core/assets/object_pool.h"
#include "core/scene_test.h"
#include "data/tables/stage_data_script.h"
#include "engine/scene/clock.h"
#include "engine/scene/layers.h"
#include "engine/ui/press.h"
#include "lobby/ui_view_manager.h"

using namespace engine;

namespace {

using SceneLoadingTest = SceneTest;

// Remembers the current scene, to check whether it was loaded again.
struct Scene {
  // Taken when the Scene is constructed, so construct it after the load whose scene should be
  // remembered. The reference becomes false when the object is destroyed, which stays() checks
  // first.
  GameObject root = sceneRoots().front();
  bool stays() const { return root && root == sceneRoots().front(); }
};

}  // namespace

TEST_F(SceneLoadingTest, LobbyOpensWithRequestedView) {
  master->SceneToUIFlow(View::mod, "slot 3");
  EXPECT_FALSE(master->isLoadingComplete);
  // The loop runs while the panel is active, so the panel must be open by now, or no progress
  // would be compared.
  app->frames(2);
  for (float last = 0; master->LoadingPanel->active(); app->frame()) {
    const float amount = master->LoadingScenePrefab->getLoadingAmount();
    // Progress may pause for some frames but must not go back.
    EXPECT_GE(amount, last);
    last = amount;
  }
  EXPECT_EQ(master->LoadingScenePrefab->getLoadingAmount(), 1);
  EXPECT_TRUE(master->isLoadingComplete);
  EXPECT_EQ(activeSceneName(), "UIFlow");
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::mod);
  EXPECT_TRUE(ObjectPool::Instance()->isPooling);
  EXPECT_EQ(log.all(), "");
}

TEST_F(SceneLoadingTest, RepeatedBattleKeepsItsScene) {
  load(GameMaster::STAGE, 1);
  EXPECT_EQ(activeSceneName(), "stage_1");
  EXPECT_FALSE(UIViewManager::Instance()) << "there is no lobby any more";
  const Scene scene;
  // Refers to the first battle's screen. The same stage keeps its scene but replaces this object,
  // so the reference must turn false after the next load.
  const GameObject screen = master->battleResource;
  load(GameMaster::STAGE, 1);
  EXPECT_TRUE(scene.stays());
  EXPECT_FALSE(screen) << "the battle has a new screen";
  EXPECT_TRUE(master->battleResource->active());
  load(GameMaster::STAGE, 2);
  EXPECT_EQ(activeSceneName(), "stage_2") << "another stage has another scene";
  load(GameMaster::UIFLOW);
  EXPECT_FALSE(master->battleResource->active());
  const Scene lobby;
  load(GameMaster::UIFLOW);
  EXPECT_FALSE(lobby.stays()) << "the lobby always opens anew";
  EXPECT_EQ(log.all(), "");
}

TEST_F(SceneLoadingTest, LoadSceneIsIgnoredDuringALoad) {
  master->SceneToUIFlow();
  app->frames(5);
  const GameObject panel = master->LoadingPanel;
  // Changed in the middle of the lobby's load, as a second request would do. That request is
  // dropped, not queued: after arrive() the lobby is open and LoadedScene still says UIFLOW.
  master->SelectedStageID = 1;
  master->LoadScene(GameMaster::STAGE);
  EXPECT_EQ(master->LoadingPanel, panel);
  arrive();
  EXPECT_EQ(activeSceneName(), "UIFlow");
  EXPECT_EQ(master->LoadedScene, GameMaster::UIFLOW);
  EXPECT_EQ(log.count("STAGE must wait: UIFLOW still loads"), 1);
}

TEST_F(SceneLoadingTest, LoadCompletesWhilePaused) {
  load(GameMaster::STAGE, 1);
  for (const GameMaster::SceneType next : {GameMaster::STAGE, GameMaster::UIFLOW}) {
    // Game time stands still at scale 0, so a load that waited for it would hang. Both a kept
    // scene and a new one must set the scale back to 1.
    setTimeScale(0);
    load(next, 1);
    app->frame();
    EXPECT_EQ(gameClock().timeScale, 1);
  }
}

// The loading panel must not stay open after a failed load.
TEST_F(SceneLoadingTest, FailedLoadReturnsToLobby) {
  master->SelectedStageID = 77;
  master->LoadScene(GameMaster::STAGE);
  app->runFor(2);
  EXPECT_EQ(log.count("scene stage_77 can't be opened"), 1);
  // The failed load leaves a message, and its button starts the way back to the lobby that
  // arrive() waits for.
  EXPECT_EQ(press("TopParent/PopupPanelMsg(Clone)/Frame/Box/Body/Buttons/OkButton"), "");
  arrive();
  EXPECT_EQ(activeSceneName(), "UIFlow");
}

TEST_F(SceneLoadingTest, AllBattleScenesExist) {
  std::vector<std::string> scenes;
  for (const auto& stage : StageDataScript::GET_LIST())
    scenes.push_back(master->GetSceneName(GameMaster::STAGE, stage->ID));
  // GetSceneName() reads the grade from the master, so the master's own field is the loop counter.
  // Grades 2 to 5 yield the four different arenas.
  for (master->enemyLeagueGrade = 2; master->enemyLeagueGrade <= 5; ++master->enemyLeagueGrade)
    scenes.push_back(master->GetSceneName(GameMaster::LEAGUE, 0));
  for (const auto type : {GameMaster::WARISLAND_SUMMON, GameMaster::WARISLAND_DEFENCE})
    scenes.push_back(master->GetSceneName(type, 0));
  for (const std::string& scene : scenes) EXPECT_TRUE(loadScene(scene)) << scene;
  EXPECT_EQ(log.all(), "");
}

TEST_F(SceneLoadingTest, SceneNameAndLayersDependOnBattleType) {
  const auto name = [this](GameMaster::SceneType type) { return master->GetSceneName(type, 12); };
  EXPECT_EQ(name(GameMaster::STAGE), "stage_12");
  // The index is the grade: 0 to 2 share "League", 5 and 6 share "League_S".
  const char* const arenas[] = {"League", "League", "League", "League_B", "League_A", "League_S", "League_S"};
  for (master->enemyLeagueGrade = 0; master->enemyLeagueGrade < 7; ++master->enemyLeagueGrade)
    EXPECT_EQ(name(GameMaster::LEAGUE), arenas[master->enemyLeagueGrade]);
  // The grade is 7 after the loop, and a friendly battle still gets the plain arena.
  EXPECT_EQ(name(GameMaster::FRIENDLY), "League");
  EXPECT_EQ(name(GameMaster::WARISLAND_SUMMON), "WI_ruins_01");
  // Asking for a name also sets whether layers 8 and 17 meet: not for the summon battle, but for
  // the defence. The checks therefore have to follow their calls directly.
  EXPECT_FALSE(layersMeet(8, 17));
  EXPECT_EQ(name(GameMaster::WARISLAND_DEFENCE), "WI_colosseum_01");
  EXPECT_TRUE(layersMeet(8, 17));
}
