// Volume sliders for music and effects. Changes apply at once and are saved on release.
#pragma once

#include "core/base/game_object.h"

class SoundPage : public engine::Component {
  COMPONENT(SoundPage, engine::Component)

  engine::Ref<engine::Slider> bgmVolume, effectVolume;
  FIELDS(bgmVolume, effectVolume)

  void onStarted() override;
  void onDisabled() override { save(); }

 private:
  void setBGMVolume(float volume);
  void setEffectVolume(float volume);
  void save();

  bool isChange = false;  // changed since the last save
};
