// The volumes of the music and of all else. They hold at once, and are kept when the player lets go.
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

  bool isChange = false;  // since the last save
};
