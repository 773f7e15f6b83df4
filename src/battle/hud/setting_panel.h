// The options of a battle: what is shown of it, how loud it is, and the ways to pause and to leave. A touch beside the
// panel closes it.
#pragma once

#include <vector>

#include "core/base/battle_switches.h"
#include "core/base/game_object.h"

class SettingPanel : public engine::Component {
  COMPONENT(SettingPanel, engine::Component)

  using SETTING_TYPE = BattleSwitches::SETTING_TYPE;
  using enum BattleSwitches::SETTING_TYPE;

  // Shows the settings, and makes the battle follow them.
  void LoadSetting();
  void Close();  // not while the battle stands still

  // A switch or slider was moved.
  void SetEffect(int type);
  void SetVolume(int slider);
  void OnClickEndButton();
  void OnClickStopButton();
  void OnBackKey();  // goes on with a paused battle, else closes
  OPERATIONS(LoadSetting, Close, SetVolume, OnClickEndButton, OnClickStopButton, OnBackKey)

  // The graphics class that the switches amount to.
  int GetQuality() const;
  void SetQuality(int quality);

  std::vector<engine::Ref<engine::Toggle>> toggles;  // by SETTING_TYPE; made when the settings are first loaded
  GameObject Switches;                               // the rows that hold them
  std::vector<engine::Ref<engine::Slider>> sliders;  // of the music, and of all else
  engine::Ref<engine::Button> EndButton, StopButton;
  engine::Ref<engine::Text> StopButtonLabel;
  GameObject Panel;
  FIELDS(Switches, sliders, EndButton, StopButton, StopButtonLabel, Panel)

  void onEnabled() override;
  void onFrame() override;
  void onDisabled() override;

 private:
  void makeToggles();
  void labelStopButton(bool stands);

  int qualityBefore = 0;  // when it was opened
};
