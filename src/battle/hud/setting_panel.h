// The options of a battle: what is shown, the volumes, and the buttons to pause and to leave. A touch outside the panel
// closes it.
#pragma once

#include <vector>

#include "core/base/battle_switches.h"
#include "core/base/game_object.h"

class SettingPanel : public engine::Component {
  COMPONENT(SettingPanel, engine::Component)

  using SETTING_TYPE = BattleSwitches::SETTING_TYPE;
  using enum BattleSwitches::SETTING_TYPE;

  // Shows the settings and applies them to the battle.
  void LoadSetting();
  void Close();  // does nothing while the battle is paused

  // Called when a switch or slider was moved.
  void SetEffect(int type);
  void SetVolume(int slider);
  void OnClickEndButton();
  void OnClickStopButton();
  void OnBackKey();  // resumes a paused battle, otherwise closes the panel
  OPERATIONS(LoadSetting, Close, SetVolume, OnClickEndButton, OnClickStopButton, OnBackKey)

  // The graphics class that matches the switches: 0 to 2.
  int GetQuality() const;
  void SetQuality(int quality);

  std::vector<engine::Ref<engine::Toggle>> toggles;  // by SETTING_TYPE; made when the settings are first loaded
  GameObject Switches;                               // parent of the toggles' rows
  std::vector<engine::Ref<engine::Slider>> sliders;  // volumes of the music and of all other sounds
  engine::Ref<engine::Button> EndButton, StopButton;
  engine::Ref<engine::Text> StopButtonLabel;
  GameObject Panel;
  FIELDS(Switches, sliders, EndButton, StopButton, StopButtonLabel, Panel)

  void onEnabled() override;
  void onFrame() override;
  void onDisabled() override;

 private:
  void makeToggles();
  bool isPausing() const;  // whether the battle is paused or will be in a moment
  void labelStopButton();

  int qualityBefore = 0;  // graphics class when the panel was opened
};
