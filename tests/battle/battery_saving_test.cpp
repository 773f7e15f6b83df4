/*
 * Starts a real stage, turns the battle's power-saving mode on and checks what the mode changes
 * and what comes back when it ends. The fixture sets known volumes, starts stage 2-2, keeps copies
 * of the settings and the frame rate, and only then presses the battery button, so a test body
 * begins inside the mode. Tests leave it through the overlay's icon, the back key or the manager,
 * and compare the live state with the copies. The log has to be empty after each test.
 */
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/camera_manager.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/hud/battery_saving_mode.h"
#include "battle/hud/setting_panel.h"
#include "battle/loading/map_setting_manager.h"
#include "battle_test.h"
#include "core/base/interruptions.h"
#include "core/tables/lang.h"
#include "core/ui/layer_canvas.h"
#include "core/ui/popup_message.h"
#include "data/tables/stage_unit_script.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/pointer.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "lobby/alarms/popup_alarm.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "rewards/result/result_ui_data.h"

using namespace engine;

namespace {

struct BatterySavingTest : BattleTest {
  void SetUp() override {
    settings().soundBGMVolume = 0.8f;
    settings().soundEffectVolume = 0;
    startStage(2, 2);
    // Both copies are taken before the button is pressed. The mode sets the music to 0 and clears
    // the switches, so a later copy would hold the mode's values.
    own = settings();
    frameRate = targetFrameRate();
    ASSERT_EQ(press("BattleMenu/Left/Battery"), "");
    app->frame();
  }
  void TearDown() override { EXPECT_EQ(log.all(), ""); }

  void expectOwnSettings() const {
    EXPECT_EQ(settings().soundBGMVolume, 0.8f);
    EXPECT_EQ(settings().soundEffectVolume, 0);
    EXPECT_EQ(settings().chainSkill, own.chainSkill);
    EXPECT_EQ(settings().battleSettings, own.battleSettings);
  }
  static SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }
  static BatterySavingManager& saving() { return *BatterySavingManager::Instance(); }
  // Dereferences the search result unchecked, so an overlay must exist. Tests that ask whether it
  // is showing search with ActiveOnly instead.
  static BatterySavingMode& overlay() { return *findFirst<BatterySavingMode>(); }

  SettingManager::SettingData own;
  int frameRate = 0;
};

TEST_F(BatterySavingTest, SavingModeSurvivesLoadUntilFullDrag) {
  picture("saving_alone");
  EXPECT_TRUE(overlay().TimeText->text().ends_with("M")) << overlay().TimeText->text();
  startStage(2, 2);
  EXPECT_EQ(targetFrameRate(), 20);
  EXPECT_EQ(settings().soundBGMVolume, 0);
  // Counts the switches that are on and adds the chain switch, so the sum is 0 only when all of
  // them are off.
  EXPECT_EQ(std::ranges::count(settings().battleSettings, true) + settings().chainSkill, 0);

  const std::string handle = overlay().Icon->object().path();
  EXPECT_EQ(press(overlay().Icon->object()), "");
  // This drag is too short to end the mode: six frames later the icon stands at 180 and the mode
  // is still on.
  EXPECT_EQ(drag(handle, {150, 0}), "");
  app->frames(6);
  EXPECT_EQ(overlay().Icon->value(), 180);
  ASSERT_TRUE(saving().IsSavingMode());

  const Rectangle& star = *overlay().Icon->object().find("LeftEnd")->rectangle();
  EXPECT_EQ(drag(handle, {star.anchoredPosition().x + star.width() / 2, 0}), "") << "to the star's near edge";
  app->runFor(0.7f);
  EXPECT_FALSE(findFirst<BatterySavingMode>(SceneObject::Search::ActiveOnly));
  EXPECT_EQ(targetFrameRate(), frameRate);
  expectOwnSettings();
}

TEST_F(BatterySavingTest, ModeCanEndWhileLoadingPanelFades) {
  // Loads the scene directly instead of using startStage, to stop midway: loading is complete, but
  // the time scale is still 0. The icon is released at that point, and arrive() then finishes the
  // entry.
  master->LoadScene(GameMaster::STAGE);
  ASSERT_TRUE(app->runUntil([this] { return master->isLoadingComplete && gameClock().timeScale == 0; }));
  overlay().Icon->released(BatterySavingMode::MAX_VALUE);
  EXPECT_FALSE(saving().IsSavingMode());
  arrive();
  EXPECT_FALSE(findFirst<SettingPanel>(SceneObject::Search::ActiveOnly)) << "the battle isn't paused";
}

// Power saving hides the layer of the boss's banner and the options, which also has the cards of the defence.
TEST_F(BatterySavingTest, BossBannerAndOptionsStayHidden) {
  const Ref<LayerCanvas> canvas = hub().popupCanvas->get<LayerCanvas>();
  factory().CameraManager->cameraNotUpdate = true;
  controller().start(hub().PlayBossAppearUI(StageUnitScript::GET(100)));
  const GameObject options = factory().SettingManager->settingPanel->object();
  options->setActive(true);
  app->runFor(0.7f);
  // The options are active here, so only the layer's own hidden state keeps them from sight. A
  // hidden layer must not catch the pointer either.
  EXPECT_TRUE(hub().bossAppearUI->isWithin(canvas->object()));
  EXPECT_TRUE(canvas->isHidden());
  EXPECT_FALSE(elementAt(Vec2(0))->isWithin(canvas->object()));
  picture("saving_options");
  saving().SetMode(false);
  EXPECT_FALSE(canvas->isHidden());
}

TEST_F(BatterySavingTest, SavingModeKeepsSwitchesOfOpenOptions) {
  saving().SetMode(false);
  factory().SettingManager->settingPanel->object().setActive(true);
  app->runFor(0.7f);
  EXPECT_EQ(press("Switches/CHAIN_EFFECT"), "");
  EXPECT_EQ(press("BattleMenu/Left/Battery"), "");
  ASSERT_TRUE(saving().IsSavingMode());
  app->runFor(1);
  saving().SetMode(false);
  // If own.chainSkill is 1, the press makes it 0, and 0 has to return. Values kept from the first
  // time in the mode would bring back 1.
  EXPECT_EQ(settings().chainSkill, 1 - own.chainSkill);
}

TEST_F(BatterySavingTest, OverlayShowsBattleEnd) {
  EXPECT_EQ(overlay().Why->text(), Lang::MSG("BATTERY_SAVING_NO_REPEAT"));
  controller().isOver = true;
  app->runFor(1.1f);
  EXPECT_EQ(overlay().Why->text(), Lang::MSG("BATTERY_SAVING_OVER"));
}

TEST_F(BatterySavingTest, NoticeWaitsUntilSavingModeEnds) {
  // Both calls concern the one notice pushed below. The refused call must leave it waiting, or the
  // second would find nothing to show.
  const auto comes = [] {
    PopupAlarmManager::Instance()->Show(0, true);
    return PopupAlarm::CountPopupAlarm > 0;
  };
  PopupAlarmManager::Instance()->PushStage(100, 1);
  EXPECT_FALSE(comes());
  saving().SetMode(false);
  controller().isOver = true;
  EXPECT_TRUE(comes());
}

TEST_F(BatterySavingTest, NoticesAreAllowedInLobby) {
  EXPECT_FALSE(mayInterrupt(Interruption::Notice));
  // The mode from SetUp is still on, so the changed answer comes from the scene alone.
  GameMaster::Instance()->LoadedScene = GameMaster::UIFLOW;
  EXPECT_TRUE(mayInterrupt(Interruption::Notice));
}

TEST_F(BatterySavingTest, BackKeyClosesOpenWindowsFirst) {
  const auto pressBack = [this] {
    input().feedKeyDown(Key::Escape);
    input().feedKeyUp(Key::Escape);
    app->runFor(1);
  };
  // Each press has one effect: the first ends the mode, the second closes the options, the third
  // opens a message and the fourth closes it.
  pressBack();
  EXPECT_FALSE(saving().IsSavingMode());

  EXPECT_EQ(press("BattleMenu/Right/Setup"), "");
  app->runFor(0.7f);
  EXPECT_TRUE(findFirst<SettingPanel>(SceneObject::Search::ActiveOnly));
  pressBack();
  EXPECT_FALSE(findFirst<SettingPanel>(SceneObject::Search::ActiveOnly));
  EXPECT_FALSE(findFirst<PopupMessage>(SceneObject::Search::ActiveOnly));
  pressBack();
  EXPECT_TRUE(findFirst<PopupMessage>(SceneObject::Search::ActiveOnly));
  pressBack();
  EXPECT_FALSE(findFirst<PopupMessage>(SceneObject::Search::ActiveOnly));
}

TEST_F(BatterySavingTest, SettingsFileKeepsPlayersOwnValues) {
  // Saves while the live values are the mode's, then drops the manager, so the comparison reads
  // from the next instance.
  SettingManager::Instance()->SaveSetting();
  destroy(SettingManager::Instance()->object());
  expectOwnSettings();
}

TEST_F(BatterySavingTest, ResultRowListsOnlyRewards) {
  const auto result = std::make_shared<ResultUIData>();
  result->kind = GameMaster::WARISLAND_DEFENCE;
  result->gold = 500;
  result->item_id = 1;
  BatterySavingBattleResult& row = *overlay().object().getInChildren<BatterySavingBattleResult>();
  row.SetData(result);
  // Gold and one item fill two places, so the third is switched off.
  EXPECT_EQ(row.Result->text(), "");
  EXPECT_EQ(row.Reward[0]->text(), "-Gold x500");
  EXPECT_TRUE(row.Reward[1]->object().active());
  EXPECT_FALSE(row.Reward[2]->object().active());
}

}  // namespace
