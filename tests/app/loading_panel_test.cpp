/*
 * Checks that the loading screen shows the tips and pictures that suit the scene, and that the
 * download display turns numbers into texts and bar sizes. For the loading screen, open() writes a
 * small tip table, sets scene and stage on the master and activates a fresh copy of the prefab.
 * The tests then call one of its Setting methods and move the clock across the moments at which a
 * page should turn.
 */
#include <set>

#include "app/loading_scene_prefab.h"
#include "app/start/game_loading_ui.h"
#include "core/scene_test.h"
#include "engine/base/files.h"
#include "engine/data/template.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "engine/view/camera.h"

using namespace engine;

namespace {

struct LoadingPanelTest : SceneTest {
  GameObject panel;

  // Opens the panel with two tips for the league, three pictures with two tips each for the lobby, and one tip for
  // stage 7.
  void open(GameMaster::SceneType scene, int stage = 0) {
    folders().shipped = folder.path;
    // The second column chooses the place: 50 for the league, 100 for the lobby, otherwise the
    // stage number. The third is the number in the picture's name, so stage 7 expects "patch_4".
    writeFile(folder.path / "tooltip.csv",
              "501,50,1\n502,50,1\n101,100,1\n102,100,1\n103,100,2\n104,100,2\n105,100,3\n106,100,3\n511,7,4\n");
    master->LoadedScene = scene;
    master->SelectedStageID = stage;
    panel = copy(Resources::Load<SceneObject>("LoadingScenePrefab"));
    panel->setActive(true);
  }
  LoadingScenePrefab& screen() { return *panel->get<LoadingScenePrefab>(); }
  std::string picture() { return screen().LoadingTipImage->sprite()->name; }
};

}  // namespace

TEST_F(LoadingPanelTest, TipsMatchTheSceneAndChange) {
  open(GameMaster::LEAGUE);
  screen().SettingLoading();
  EXPECT_EQ(picture(), "patch_1");
  const std::string first = screen().tipDescription->text();
  // Tips change after 5 seconds: 4.9 is just before the first change, 5.1 just after it. At 10.1
  // the second change leads back to the first of the two tips.
  app->runFor(4.9f);
  EXPECT_EQ(screen().tipDescription->text(), first);
  app->runFor(0.2f);
  EXPECT_NE(screen().tipDescription->text(), first);
  app->runFor(5);
  EXPECT_EQ(screen().tipDescription->text(), first);

  open(GameMaster::STAGE, 7);
  screen().SettingLoading();
  EXPECT_EQ(picture(), "patch_4");
  open(GameMaster::STAGE, 8);
  screen().SettingLoading();
  EXPECT_NE(picture(), "patch_4") << "a stage without tips shows the lobby's";
}

TEST_F(LoadingPanelTest, GalleryPagesCanBeTurned) {
  create("UICamera")->add<Camera>();
  open(GameMaster::UIFLOW);
  screen().SettingGameStart();
  const std::string first = picture();
  std::set<std::string> seen;
  for (int i = 0; i < 3; ++i) {
    // Samples at 9.9, 19.9 and 29.9 seconds, shortly before each turn, so the three pictures must
    // differ. At 30.1 the gallery has wrapped around to the first.
    app->runFor(i == 0 ? 9.9f : 10);
    seen.insert(picture());
  }
  EXPECT_EQ(seen.size(), 3u);
  app->runFor(0.2f);
  EXPECT_EQ(picture(), first);
  // Going back from the first page wraps to the last one, and going forward from there wraps to
  // the first again.
  EXPECT_EQ(press(screen().prevButton->object()), "");
  const std::string last = picture();
  EXPECT_NE(last, first);
  EXPECT_EQ(press(screen().nextButton->object()), "");
  EXPECT_EQ(picture(), first);
}

TEST_F(LoadingPanelTest, DownloadProgressIsShown) {
  // GameLoadingUI gets no references here. The children bear the names of its fields, so they must
  // be renamed together.
  const GameObject made = buildObjects(R"({ "name": "Download", "GameLoadingUI": {}, "children": [
    { "name": "loadingText", "Text": {} }, { "name": "loadingAllAmountT", "Text": {} },
    { "name": "loadingAllImg", "Image": {} }, { "name": "loadingOneImg", "Image": {} } ] })",
                                       "test", *sceneRoots().front());
  GameLoadingUI& screen = *made->get<GameLoadingUI>();
  screen.SetAllProgress(3, 12, true);
  EXPECT_EQ(screen.loadingText->text(), "Downloading 3 / 12");
  // A full bar is 754 wide, and 3 of 12 is a quarter of that: 188.5.
  EXPECT_EQ(screen.loadingAllImg->rectangle().size(), Vec2(188.5f, 14));
  // A total of zero must not lead to a division by zero; the bar counts as full.
  screen.SetAllProgress(0, 0, false);
  EXPECT_EQ(screen.loadingAllImg->rectangle().width(), 754) << "nothing to check";
  screen.SetProgress(0.5f);
  EXPECT_EQ(screen.loadingOneImg->rectangle().size(), Vec2(377, 18));
  // Negative progress is raised to zero before it is written with one decimal.
  screen.SetProgressText(-0.2f);
  EXPECT_EQ(screen.loadingAllAmountT->text(), "0.0%");
  screen.SetProgressText(0.456f);
  EXPECT_EQ(screen.loadingAllAmountT->text(), "45.6%");
}
