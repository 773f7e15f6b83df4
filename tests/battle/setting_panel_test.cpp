/*
 * Operates the settings panel of a running battle by button presses and raw touches, and checks
 * what reaches the battle, the stored settings and the clock. Activating the panel's object opens
 * it and deactivating it stores what was chosen, so several tests switch the object off before
 * they look at the settings. Some switches act on the battle at once, while the chain attack's
 * form and the graphics class are checked after closing.
 */
#include "battle/hud/setting_panel.h"

#include "battle/battle_test.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/hud/battle_manager.h"
#include "battle/loading/map_setting_manager.h"
#include "battle/terrain/environment_manager.h"
#include "battle/units/stage_unit_controller.h"
#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "engine/data/packages.h"
#include "engine/data/template.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using testing::StartsWith;

namespace {

struct SettingPanelTest : BattleTest {
  SettingPanelTest() {
    // Must come first, because the members below are taken from the battle it starts.
    openField();
    weather = hub().enviromentmanager;
    chainAttacks = hub().chainAttackManager;
    panel = factory().SettingManager->settingPanel;
  }

  void open() {
    panel->object().setActive(true);
    app->runFor(0.6f);
  }
  bool isOpen() const { return panel->object().active(); }
  // Press and release are fed before a frame runs. The 30 frames afterwards leave time for the
  // panel to close, so isOpen gives the final answer.
  void touch(Vec2 pixel) {
    input().feedPointerDown(pixel);
    input().feedPointerUp(pixel);
    app->frames(30);
  }
  // One digit for each switch, in the order of their indices.
  std::string switches() const {
    std::string text;
    for (const bool on : settings.battleSettings) text += on ? '1' : '0';
    return text;
  }

  SettingManager::SettingData& settings = SettingManager::Instance()->settingData;
  Ref<EnvironmentManager> weather;
  Ref<ChainAttackManager> chainAttacks;
  Ref<SettingPanel> panel;
};

}  // namespace

TEST_F(SettingPanelTest, SettingsApplyToBattle) {
  settings.battleSettings.assign(BattleSwitches::SETTING_COUNT, true);
  settings.battleSettings[SettingPanel::ENVIROMENT_EFFECT] = false;
  settings.chainSkill = 0;
  // Applies the stored values to the battle although the panel has never been active. A chainSkill
  // of 0 shows as a toggle that is off.
  panel->LoadSetting();  // before the panel was opened
  EXPECT_FALSE(weather->settingSwitch);
  EXPECT_TRUE(chainAttacks->isBlueAutoUse);
  EXPECT_FALSE(panel->toggles[SettingPanel::CHAIN_EFFECT]->isOn());

  open();
  EXPECT_EQ(press("Switches/ENVIROMENT_EFFECT"), "");
  EXPECT_EQ(press("Switches/CHAIN_AUTO_USE"), "");
  EXPECT_EQ(press("Switches/CHAIN_EFFECT"), "");
  EXPECT_TRUE(weather->settingSwitch);
  EXPECT_FALSE(chainAttacks->isBlueAutoUse);
  // Unlike the two switches above, the form of the chain attack is still the old one while the
  // panel is open, and changes from 0 to 1 on closing.
  EXPECT_EQ(settings.chainSkill, 0);
  panel->object().setActive(false);
  EXPECT_EQ(settings.chainSkill, 1);
  // The count lies one past the last switch; this checks only that the call returns.
  panel->SetEffect(BattleSwitches::SETTING_COUNT);
}

// Without the two switches with the highest weights, the graphics class is the lowest. This also changes the switches
// with weight 0.
TEST_F(SettingPanelTest, GraphicsClassFollowsSwitches) {
  settings.graphic = 2;
  settings.battleSettings.assign(BattleSwitches::SETTING_COUNT, true);
  settings.chainSkill = 1;
  open();
  EXPECT_EQ(panel->GetQuality(), 2);
  EXPECT_EQ(press("Switches/BUFF_DEBUFF_EFFECT"), "");
  EXPECT_EQ(press("Switches/ATTACK_SKILL_EFFECT"), "");
  EXPECT_EQ(press("Switches/CHAIN_EFFECT"), "");
  panel->object().setActive(false);
  EXPECT_EQ(settings.graphic, 0);
  // Five of these thirteen digits are 0 after only three presses, so closing has turned off others
  // to match the lowest class.
  EXPECT_THAT(switches(), StartsWith("1111110010001"));
  EXPECT_EQ(settings.chainSkill, 0);

  // The class has to outlast the manager's object. It is read through Instance() again, because
  // the reference in settings belongs to the destroyed manager.
  destroy(SettingManager::Instance()->object());
  EXPECT_EQ(SettingManager::Instance()->settingData.graphic, 0);
}

TEST_F(SettingPanelTest, GraphicsClassStaysWithoutChanges) {
  settings.graphic = 1;
  // Brings the switches in line with class 1, so that opening and closing without a press has
  // nothing to change.
  SettingManager::Instance()->setGraphic(1);
  const std::string middle = switches();
  open();
  panel->object().setActive(false);
  EXPECT_EQ(settings.graphic, 1);
  EXPECT_EQ(switches(), middle);
}

TEST_F(SettingPanelTest, TouchOutsideClosesPanelUnlessPaused) {
  open();
  // This point lies on the panel, while (100, 100) below lies outside it.
  touch({1000, 600});
  EXPECT_TRUE(isOpen());

  EXPECT_EQ(panel->StopButtonLabel->text(), "Pause");
  EXPECT_EQ(press("Buttons/StopButton"), "");
  // Reopening must not forget the pause, or the label would offer to pause again.
  for (const bool isOn : {false, true}) panel->object().setActive(isOn);  // as after power saving
  EXPECT_EQ(panel->StopButtonLabel->text(), "Resume");
  app->frames(30);  // the pause begins after a delay
  touch({100, 100});
  EXPECT_TRUE(isOpen());

  EXPECT_EQ(press("Buttons/StopButton"), "");
  // Lets the resumed state take effect; the same touch that was ignored during the pause now
  // closes the panel.
  app->frames(1);
  touch({100, 100});
  EXPECT_FALSE(isOpen());
}

TEST_F(SettingPanelTest, ClosingPanelCannotPause) {
  open();
  panel->Close();
  app->frames(3);
  // A non-empty answer means the press did not go through: three frames into closing, the button
  // no longer reacts. The time scale of 1 confirms that no pause slipped in.
  EXPECT_NE(press("Buttons/StopButton"), "");
  app->frames(60);
  EXPECT_FALSE(isOpen());
  EXPECT_EQ(gameClock().timeScale, 1);
}

TEST_F(SettingPanelTest, FinishedBattleCannotBePaused) {
  controller().isOver = true;
  open();
  // The press itself goes through, but the label stays "Pause", so nothing was paused.
  EXPECT_EQ(press("Buttons/StopButton"), "");
  EXPECT_EQ(panel->StopButtonLabel->text(), "Pause");
}

TEST_F(SettingPanelTest, EndButtonIsDisabledInTutorial) {
  TutorialManager::Instance()->isPause = true;
  open();
  EXPECT_FALSE(panel->EndButton->interactable());
  // The button follows the tutorial's flag when the panel is opened, so the change is checked
  // after closing and opening again.
  panel->object().setActive(false);
  TutorialManager::Instance()->isPause = false;
  open();
  EXPECT_TRUE(panel->EndButton->interactable());
}
