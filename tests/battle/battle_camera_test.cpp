/*
 * Drives the battle camera on an open field and checks framing, modes, clips, zooms, shakes,
 * screen effects and weather. The fixture opens the field and copies the camera data, from which
 * tests work out the expected positions and fields of view. A test gives the rig points, a mode or
 * a routine, lets frames or seconds pass and reads the result. Two pieces of state link the tests:
 * cameraMode, whose change waits while a clip plays, and cameraNotUpdate, which routines clear
 * when they finish but which must stay set once the battle has ended.
 */
#include <set>

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/camera_effect_manager.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/setting_panel.h"
#include "battle/loading/map_setting_manager.h"
#include "battle/terrain/environment_manager.h"
#include "battle_test.h"
#include "core/assets/edited_content.h"
#include "core/base/setting_manager.h"
#include "core/ui/layer_canvas.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/press.h"
#include "engine/view/camera.h"

using namespace engine;

namespace {

struct BattleCameraTest : BattleTest {
  BattleCameraTest() {
    // The field is opened first, because the rig and the camera data are then read from the
    // factory.
    openField();
    rig = factory().CameraManager;
    file = *factory().SettingManager->cameraData;
    home = {file.DefaultCameraPositionX, file.DefaultCameraPositionY, file.DefaultCameraPositionZ};
  }
  ~BattleCameraTest() override { EXPECT_EQ(log.all(), ""); }

  Vec3 position() const { return rig->mainCameraObject->localPosition(); }
  float fov() const { return rig->mainCamera->fieldOfView; }
  ScreenEffect& effect(const char* name) const { return *rig->mainCameraObject->find(name)->get<ScreenEffect>(); }

  // Whether a unit at this place is visible from head to foot, below the title bar and above the heroes' slots.
  bool isInSight(Vec3 foot) const {
    // The foot may lie no lower than -235 and the head, 1.5 units above it, no higher than 296;
    // sideways only the foot counts, within 640. A foot at y -200 with its head at 100 passes,
    // while a foot at -240 fails.
    const Vec3 low = rig->getUICameraPos(foot), high = rig->getUICameraPos(foot + axis::up * 1.5f);
    return std::abs(low.x) < 640 && low.y > -360 + 125 && high.y < 360 - 64;
  }

  Ref<CameraManager> rig;
  MapJsonManager::CameraData file;
  // Where the camera stands when the units' centre is at CenterUnitPositionX and
  // CenterUnitPositionZ. Another centre shifts it by the difference: if those were 12 and 7.5, a
  // lone point at (5, 4) would give home + (-7, 0, -3.5).
  Vec3 home{0};
};

}  // namespace

TEST_F(BattleCameraTest, CameraZoomFitsUnits) {
  place(101, RED, {20, 0, 12}, NO_AI);  // the camera ignores paused units
  rig->AddSpecialCameraInPoints({5, 0, 4});
  app->runFor(4);
  EXPECT_NEAR(fov(), file.MinCameraFOV, 0.01f);
  EXPECT_LT(distance(position(), home + Vec3(5 - file.CenterUnitPositionX, 0, 4 - file.CenterUnitPositionZ)), 0.01f);
  // Points stay registered until they are removed by the same value. One left behind would widen
  // the picture for the spreads below.
  rig->RemoveSpecialCameraInPoints({5, 0, 4});

  // Half extents around (12, 0, 7.5): the first gives the points (9, 0, 5) and (15, 0, 10). Some
  // spreads are wide and one is narrow but deep, so that both directions get to limit the zoom.
  const Vec3 spreads[] = {{3, 0, 2.5f}, {1, 0, 3.8f}, {7, 0, 2}, {6, 0, 4}, {8, 0, 5}};
  for (const Vec3& spread : spreads) {
    const Vec3 near = Vec3(12, 0, 7.5f) - spread, far = Vec3(12, 0, 7.5f) + spread;
    for (const Vec3& point : {near, far}) rig->AddSpecialCameraInPoints(point);
    app->runFor(3);
    EXPECT_TRUE(isInSight(near) && isInSight(far)) << spread.x << " by " << spread.z;
    for (const Vec3& point : {near, far}) rig->RemoveSpecialCameraInPoints(point);
  }
}

TEST_F(BattleCameraTest, FixedCameraReturnsToItsMode) {
  rig->playWaveCamera();
  master->isBattleCameraFix = true;
  rig->SetCameraType();
  // The fixed mode has to outlast this request, with the widest field of view and all corners in
  // sight. The request isn't lost: the game mode takes over when the button frees the camera.
  rig->playGameCamera();
  app->runFor(4);
  EXPECT_EQ(rig->cameraMode, CameraManager::CAMERA_MODE_FIX);
  EXPECT_NEAR(fov(), file.MaxCameraFOV, 0.01f);
  for (const Vec3& corner : {Vec3(0.5f, 0, 0.5f), {0.5f, 0, 14.5f}, {23.5f, 0, 0.5f}, {23.5f, 0, 14.5f}})
    EXPECT_TRUE(isInSight(corner)) << corner.x << " " << corner.z;

  EXPECT_EQ(press("Right/Camera"), "");
  app->frames(2);
  picture("camera-freed");
  EXPECT_EQ(rig->cameraMode, CameraManager::CAMERA_MODE_GAME);
  EXPECT_FALSE(master->isBattleCameraFix);
}

TEST_F(BattleCameraTest, CameraUnlockedInSectionFollowsFight) {
  rig->playDefaultCamera();
  rig->switchCameraFix();
  controller().playGameCamera(0);
  app->runFor(0.1f);
  EXPECT_EQ(rig->cameraMode, CameraManager::CAMERA_MODE_FIX);
  // Freeing the camera has to apply the mode asked for while it was fixed, not the default mode it
  // had before.
  rig->switchCameraFix();
  EXPECT_EQ(rig->cameraMode, CameraManager::CAMERA_MODE_GAME);
}

TEST_F(BattleCameraTest, CameraCanBeFreedBeforeBattleStarts) {
  master->isBattleCameraFix = true;
  // The press clears the flag before any game camera has been asked for, so the later request
  // isn't held back by it.
  EXPECT_EQ(press("Right/Camera"), "");
  controller().playGameCamera(0);
  app->runFor(0.1f);
  EXPECT_EQ(rig->cameraMode, CameraManager::CAMERA_MODE_GAME);
}

TEST_F(BattleCameraTest, ModeSetDuringClipIsAppliedAfterwards) {
  rig->playDefaultCamera();
  rig->playBattleCameraAnimation();
  rig->playGameCamera();
  // The clip lasts between 1 and 2.1 seconds. Until its end the skill camera is shown and
  // cameraMode keeps its old value; the wish for the game mode is carried out only afterwards.
  app->runFor(1);
  EXPECT_EQ(rig->getMainCamera(), rig->skillCamera);
  EXPECT_EQ(rig->cameraMode, CameraManager::CAMERA_MODE_DEFAULT);
  app->runFor(1.1f);
  EXPECT_EQ(rig->getMainCamera(), rig->mainCamera);
  EXPECT_EQ(rig->cameraMode, CameraManager::CAMERA_MODE_GAME);

  rig->start(rig->playBlendingBattleCameraAnimation(true));
  // The blended clip runs longer: it still plays at 2.3 seconds, is over at 2.7 and has brought
  // the main camera home by then.
  app->runFor(2.3f);
  EXPECT_TRUE(rig->isPlayCameraAni());
  app->runFor(0.4f);
  EXPECT_FALSE(rig->isPlayCameraAni());
  EXPECT_LT(distance(position(), home), 0.01f);

  rig->playBattleCameraAnimation();
  rig->playGameCamera();
  rig->playWaveCamera();
  app->runFor(2.1f);
  EXPECT_EQ(rig->cameraMode, CameraManager::CAMERA_MODE_WAVE) << "the later wish holds";
}

TEST_F(BattleCameraTest, CameraDoesntJumpAfterClip) {
  // Returns the greatest distance the shown camera covers in one frame, over three seconds' worth
  // of frames. The camera is asked for anew after the frame, so a change from the skill camera to
  // the main one is measured as a step too.
  const auto longestStep = [this] {
    float longest = 0;
    for (int i = 0; i < 3 * targetFrameRate(); ++i) {
      const Vec3 before = rig->getMainCamera()->object().position();
      app->frame();
      longest = std::max(longest, distance(before, rig->getMainCamera()->object().position()));
    }
    return longest;
  };
  // About 14.4 units from home, since 12 and 8 are the sides of a right angle. A main camera left
  // there when the clip ends would break the limit of 1.
  const Vec3 elsewhere = home + Vec3(0, 12, -8);
  rig->mainCameraObject->setLocalPosition(elsewhere);
  rig->playBattleCameraAnimation();
  rig->playGameCamera();
  // This frame isn't measured, so a cut at the start of the clip doesn't count as a jump.
  app->frame();
  EXPECT_LT(longestStep(), 1);
  EXPECT_EQ(rig->getMainCamera(), rig->mainCamera);

  rig->mainCameraObject->setLocalPosition(elsewhere);
  rig->playBattleCameraAnimation();
  app->runFor(0.5f);
  rig->switchCameraFix();
  EXPECT_EQ(rig->getMainCamera(), rig->skillCamera) << "it would stand still until the clip's end";
  EXPECT_LT(longestStep(), 1);
  EXPECT_EQ(rig->getMainCamera(), rig->mainCamera);
}

TEST_F(BattleCameraTest, ChainAttackZoomRunsInRealTime) {
  const GameObject target = place(100, RED, {16, 0, 9}, NO_AI);
  rig->AddSpecialCameraInPoints({8, 0, 7});
  app->runFor(3);
  const float before = fov();
  hub().gameTimeManager->SetTimeType(GameTimeManager::CHAIN_ATTACK, true);
  rig->playCameraZoomInForChainAttack(target);
  // Counts frames, so the wait doesn't depend on the time scale while the chain attack holds it.
  // At 60 frames per second, 30 frames are half a real second.
  app->frames(targetFrameRate() / 2);
  // The zoom depends on the target's size: a scale of 1.5 would give a field of view of 18.
  EXPECT_NEAR(fov(), 12 * target->localScale().x, 0.01f);
  app->frames(targetFrameRate());
  EXPECT_EQ(fov(), before);

  hub().gameTimeManager->SetTimeType(GameTimeManager::CHAIN_ATTACK, false);
  rig->playCameraZoomOutForChainAttack();
  app->runFor(0.7f);
  // This point lies far from the one at (8, 0, 7) and needs a wider picture. The widening has to
  // be gradual: less than 1.5 after one frame, more than 3 after another two seconds.
  rig->AddSpecialCameraInPoints({23, 0, 14});
  app->frame();
  EXPECT_NEAR(fov(), before, 1.5f) << "it eases toward what comes into sight";
  app->runFor(2);
  EXPECT_GT(fov(), before + 3);
}

TEST_F(BattleCameraTest, BossEntersInSlowMotionWithBanner) {
  const GameObject boss = place(100, RED, {16, 0, 10.5f}, NO_AI);
  // Set by hand because the two routines are started directly. They run side by side on the
  // controller, and the flag has to be cleared again by the time the direction is over.
  controller().isPlayingBossDirection = true;
  controller().start(
      rig->StartBossAppearCameraAnimation(boss, controller().GetBossZoomInPos(), controller().GetBossZoomInFOV()));
  controller().start(hub().PlayBossAppearUI(StageUnitScript::GET(100)));
  for (int frame = 0; frame < targetFrameRate(); ++frame) {
    app->frame();
    if (frame < targetFrameRate() / 2)
      ASSERT_GT(boss->get<ClipPlayer>()->pose().lean, 1) << "stands there whole, frame " << frame;
  }
  picture("camera-boss");
  EXPECT_EQ(gameClock().timeScale, GameTimeManager::BOSS_TIME_VALUE);
  EXPECT_TRUE(hub().bossAppearUI->activeInTree());
  EXPECT_TRUE(hub().BattleUI->get<LayerCanvas>()->isHidden());
  EXPECT_NEAR(rig->getUICameraPos(boss->position()).x, 0, 1);

  // Ends the battle in the middle of the entrance. Time scale, flag and battle interface must
  // still be restored, or the slow motion would last into the result.
  controller().SetGameEnd();
  EXPECT_TRUE(playUntil([] { return gameClock().timeScale == 1; }, 4));
  EXPECT_FALSE(controller().isPlayingBossDirection);
  EXPECT_FALSE(hub().BattleUI->get<LayerCanvas>()->isHidden());
  EXPECT_TRUE(rig->cameraNotUpdate) << "the end of the battle still holds it";
}

TEST_F(BattleCameraTest, StoryZoomFindsActorInAnySection) {
  // Puts the rig at x 48, as in a later section. The actor at 55 is then only 7 units from it, so
  // the zoom has to allow for the rig's offset, while position() is local and returns to its
  // earlier value.
  rig->object().setPosition({48, 0, 0});
  const Vec3 before = position();
  const GameObject actor = create("Actor");
  actor->setPosition({55, 0, 4});
  rig->start(rig->updateMainCameraZoomIn(actor));
  app->runFor(1.2f);
  EXPECT_LT(length(rig->getUICameraPos(actor->position())), 2);
  rig->start(rig->updateMainCameraZoomOut());
  app->runFor(1.2f);
  EXPECT_LT(distance(position(), before), 0.01f);
  EXPECT_FALSE(rig->cameraNotUpdate);

  // The zoom out normally gives the camera free, as checked above. After the end of the battle the
  // same pair of routines must leave it held.
  controller().SetGameEnd();
  rig->start(rig->updateMainCameraZoomIn(actor));
  rig->start(rig->updateMainCameraZoomOut());
  app->runFor(1.2f);
  EXPECT_TRUE(rig->cameraNotUpdate) << "after the last boss's story";
}

TEST_F(BattleCameraTest, CameraShowsBrokenPart) {
  const GameObject core = create("Core");
  core->setPosition({17, 0, 9});
  rig->AddSpecialCameraInPoints({5, 0, 4});
  hub().gameTimeManager->SetTimeType(GameTimeManager::BOSS_TIME, true);
  rig->StartPartsDieCameraAnimation(core);
  // The zoom goes to exactly half the smallest field of view, so 20 would become 10. At that
  // moment the camera is centred on the part, not on the point registered at (5, 0, 4).
  ASSERT_TRUE(playUntil([&] { return fov() == file.MinCameraFOV / 2; }, 1));
  EXPECT_LT(distance(position(), home + Vec3(17 - file.CenterUnitPositionX, 0, 9 - file.CenterUnitPositionZ)), 0.01f);
  app->frames(targetFrameRate() / 2);
  EXPECT_FALSE(rig->cameraNotUpdate);

  rig->StartPartsDieCameraAnimation(core);
  controller().SetGameEnd();
  // Two seconds are longer than the first run was given to zoom and let go, so a late release
  // would show here.
  app->frames(2 * targetFrameRate());
  EXPECT_TRUE(rig->cameraNotUpdate);
}

TEST_F(BattleCameraTest, SavingModeHidesAndRestoresPicture) {
  place(1, BLUE, {8, 0, 7}, NO_AI);
  const Color sky = rig->mainCamera->sky;
  const LayerMask layers = rig->mainCamera->mask;
  rig->onSavingMode(true);
  app->frames(2);
  picture("camera-saving");
  EXPECT_EQ(rig->mainCamera->sky.toHex(), "000000");
  // press() returns an empty text on success, so any other text means that the button couldn't be
  // pressed.
  EXPECT_NE(press("Setup"), "");

  rig->onSavingMode(false);
  app->frames(2);
  EXPECT_EQ(rig->mainCamera->sky, sky);
  EXPECT_EQ(rig->mainCamera->mask, layers);
  EXPECT_EQ(press("Setup"), "");
}

TEST_F(BattleCameraTest, StageEffectsAreSwitchedTogether) {
  content->add("Fog_2-1", R"({ "visible": true, "strength": 0.5 })");
  FogManager& looks = *create("Looks")->add<FogManager>();
  looks.setFog();
  EXPECT_EQ(effect("Fog").strength, 0.5f);
  looks.SwitchOnOff(false);
  EXPECT_FALSE(effect("Fog").isEnabled());
  looks.SwitchOnOff(true);
  EXPECT_TRUE(effect("Fog").isEnabled());
  // The loaded data turned on fog alone. Switching back on must restore just what was in use, not
  // every effect.
  EXPECT_FALSE(effect("Rain").isEnabled());
}

TEST_F(BattleCameraTest, ScreenEffectsAreTestedAndSaved) {
  CameraEffectManager& deaths = *rig->mainCameraObject->get<CameraEffectManager>();
  ScreenEffect& net = effect("Hexagons");
  net.color = Color::rgb(0x123456);
  effect("Fog").strength = 0.25f;

  // Saving goes to a temporary folder, so the shipped content stays untouched. The first save has
  // to throw, because editedContent doesn't name this folder yet. Both variables are put back
  // before anything is loaded.
  const Path shipped = std::exchange(folders().content, folder.path / "content");
  EXPECT_THROW(deaths.save(), std::runtime_error) << "nobody has opened it for editing";
  editedContent = folders().content;
  deaths.save();
  create("Looks")->add<FogManager>()->saveFog();
  folders().content = shipped;
  editedContent.clear();
  // Registers the saved files under their own names for the loads below. A file that wasn't
  // written makes value() throw.
  for (const std::string name : {"Hexagons_HISTORY", "Fog_2-1"})
    content->add(name, readFile(folder.path / "content/packages/battle/camera" / (name + ".json")).value());

  // The colour is changed before each load, so 123456 can only come from the saved file.
  net.color = Color::rgb(0);
  deaths.load(net);
  EXPECT_EQ(net.color.toHex(), "123456");
  net.color = Color::rgb(0);
  deaths.test();
  EXPECT_EQ(net.color.toHex(), "123456");
  effect("Fog").strength = 1;
  create("Looks")->add<FogManager>()->setFog();
  EXPECT_EQ(effect("Fog").strength, 0.25f);
}

TEST_F(BattleCameraTest, OverlappingShakesRestorePosition) {
  SettingManager::Instance()->setGraphic(2);
  rig->shakeCameraForSuperMonster();
  app->runFor(0.1f);
  EXPECT_NE(rig->object().position(), Vec3(0));
  // The second shake starts while the first has the rig displaced. If it took this place for the
  // resting position, the rig would stay off the origin afterwards.
  rig->shakeCameraForSuperMonster();
  app->runFor(1);
  EXPECT_EQ(rig->object().position(), Vec3(0));

  SettingManager::Instance()->settingData.battleSettings[SettingPanel::SKILL_CAMERA_EFFECT] = false;
  rig->shakeCameraForSuperMonster();
  app->runFor(0.1f);
  EXPECT_EQ(rig->object().position(), Vec3(0)) << "the player wants it still";
}

TEST_F(BattleCameraTest, LaterDeathEffectReplacesEarlier) {
  rig->playHeroDieEffect(int(Unit::RACE::HISTORY), true);
  app->runFor(0.3f);
  rig->playHeroDieEffect(int(Unit::RACE::MYTHOLOGY), true);
  rig->playHeroDieEffect(int(Unit::RACE::ALL), true);  // this race has no colour
  // Counted from the second call, the net is off at 0.3 seconds, on at 1.3 and off again at 2.8.
  // Its colour tells which call it belongs to, and the call without a colour must not cancel it.
  app->runFor(0.3f);
  EXPECT_FALSE(effect("Hexagons").isEnabled());
  app->runFor(1);
  EXPECT_TRUE(effect("Hexagons").isEnabled());
  EXPECT_EQ(effect("Hexagons").color.toHex(), "3E7FD0");
  app->runFor(1.5f);
  EXPECT_FALSE(effect("Hexagons").isEnabled());
}

TEST_F(BattleCameraTest, WeatherFollowsSectionsAndOption) {
  EnvironmentManager& weather = *hub().enviromentmanager;
  // Collects the x of the active weather objects beside the hub. Being a set, it drops duplicates
  // and ignores the order of the children.
  const auto shownAt = [] {
    std::set<float> places;
    for (const auto& child : hub().object().parent()->children())
      if (child->name.starts_with("enviroment_effect") && child->active()) places.insert(child->position().x);
    return places;
  };
  weather.TurnEnvironmentEffect(true);
  weather.SetEnvValue(StageDataScript::RAIN, 0.5f);
  EXPECT_TRUE(effect("Rain").isEnabled());
  weather.SetEnvValue(StageDataScript::SNOW, 0.5f);
  EXPECT_FALSE(effect("Rain").isEnabled());

  weather.SetEnvironmentEffectPosition(1, 15);
  weather.TurnEnvironmentEffect(false);
  EXPECT_TRUE(shownAt().empty());
  weather.TurnEnvironmentEffect(true);
  EXPECT_EQ(shownAt(), std::set<float>({1}));
  app->runFor(3);
  picture("camera-snow");
  // The two latest places are shown together, while the one at 1 is given up.
  weather.SetEnvironmentEffectPosition(40, 15);
  weather.SetEnvironmentEffectPosition(80, 15);
  EXPECT_EQ(shownAt(), std::set<float>({40, 80}));
}
