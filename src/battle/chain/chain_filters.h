// Screen effects of a chain attack.
#pragma once

#include "core/base/game_object.h"

namespace engine {
class ScreenEffect;
}

// Twirls the picture of the battle before the cut-scene, and untwirls it afterwards, in real time. Needs a ScreenEffect
// on the same object.
class TwirlEffect : public engine::Component {
  COMPONENT(TwirlEffect, engine::Component)

  float totalDuration = 0.4f;
  FIELDS(totalDuration)

  void Play() { begin(false); }
  void PlayBack() { begin(true); }
  void Clear() { object().setActive(false); }

  void onFrame() override;

 private:
  void begin(bool isBack);
  void show() const;

  float elapsed = 0;
  bool unwinds = false;
};

// Puts an oil paint and a bleach bypass filter on the picture while a hero stands frozen at the end of an attack.
class ChainSkillCameraFilterHandler : public engine::Component {
  COMPONENT(ChainSkillCameraFilterHandler, engine::Component)

  engine::Ref<engine::ScreenEffect> mangaFlash, mangaFlashColor, mangaFlashWhite, oilPaint, bleachBypass;
  FIELDS(mangaFlash, mangaFlashColor, mangaFlashWhite, oilPaint, bleachBypass)

  void OnFilter() const;
  void OffFilter() const;

  void onStarted() override { OffFilter(); }
};
