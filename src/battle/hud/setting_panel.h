// The options of a battle: what is shown of it, how loud it is, and the ways to pause and to leave. A touch beside the
// panel closes it.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class SettingPanel : public engine::Component {
  COMPONENT(SettingPanel, engine::Component)

  // The switches, as the settings keep them.
  enum SETTING_TYPE {
    BLUE_HP_GAUGE = 0,
    RED_HP_GAUGE = 1,
    BLUE_SKILL = 2,
    RED_SKILL = 3,
    ENVIROMENT_EFFECT = 4,
    SKILL_CAMERA_EFFECT = 5,
    BUFF_DEBUFF_EFFECT = 6,
    ATTACK_SKILL_EFFECT = 7,
    DEATH_EFFECT = 8,
    CHAIN_EFFECT = 9,
    CHAIN_AUTO_USE = 10,
    EFFECT_EFFECT = 11,
    DAMAGE_EFFECT = 12,
  };

  // Shows the settings, and makes the battle follow them.
  void LoadSetting();
  void Close();  // not while the battle stands still

  // A switch or slider was moved.
  void SetEffect(int type);
  void SetVolume(int slider);
  void OnClickEndButton();
  void OnClickStopButton();
  void OnBackKey();  // goes on with a paused battle, else closes
  OPERATIONS(LoadSetting, Close, SetEffect, SetVolume, OnClickEndButton, OnClickStopButton, OnBackKey)

  // The graphics class that the switches amount to.
  int GetQuality() const;
  void SetQuality(int quality);

  std::vector<engine::Ref<engine::Toggle>> toggles;  // by SETTING_TYPE
  std::vector<engine::Ref<engine::Slider>> sliders;  // of the music, and of all else
  engine::Ref<engine::Button> EndButton, StopButton;
  engine::Ref<engine::Text> StopButtonLabel;
  GameObject Panel;
  FIELDS(toggles, sliders, EndButton, StopButton, StopButtonLabel, Panel)

  void onEnabled() override;
  void onFrame() override;
  void onDisabled() override;

 private:
  void labelStopButton(bool stands);

  int qualityBefore = 0;  // when it was opened
};
