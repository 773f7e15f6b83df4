// Small parts for the lobby's screens. They fade in when they are shown.
#pragma once

#include "core/base/game_object.h"
#include "engine/scene/component.h"

// Panel on which heroes talk. It fades in, and fades out by its button or the back key.
class HeroTalk : public engine::Component {
  COMPONENT(HeroTalk, engine::Component)

  void OnClickBack();
  OPERATIONS(OnClickBack)

  void onCreated() override;
  void onEnabled() override;

 private:
  engine::Sequence fadeAway();

  engine::Ref<engine::CanvasGroup> canvasGroup;
};

// Marks where a HeroTalk panel shows faces.
class HeroTalkFaces : public engine::Component {
  COMPONENT(HeroTalkFaces, engine::Component)
};

// Fades the image of its object in and out, once.
class HexaAnimation : public engine::Component {
  COMPONENT(HexaAnimation, engine::Component)

  float _1stTime = 0.5f, _2ndTime = 0.5f;  // seconds of game time, for fading in and out
  float _startAlpha = 0, _midAlpha = 1, _endAlpha = 0;
  FIELDS(_1stTime, _2ndTime, _startAlpha, _midAlpha, _endAlpha)

  void onEnabled() override { start(glow()); }

 private:
  engine::Sequence glow();
  engine::Sequence phase(float from, float to, float time);
};
