// A panel over the whole screen that fades in when it is activated; its first child darkens what lies behind. It fades
// out when it is told that it is done; one with a waiting time also does so by itself, or at the player's next touch.
#pragma once

#include "core/base/game_object.h"

class VariableScreen : public engine::Component {
  COMPONENT(VariableScreen, engine::Component)

  float _totalTime = 0.4f;    // seconds of a fade, in real time
  float backMaxAlpha = 0.7f;  // of what darkens the screen behind it
  float startAlpha = 0;       // from where it fades in, and to where it fades out
  float waitTime = 0;         // seconds; 0: until it is told
  FIELDS(_totalTime, backMaxAlpha, startAlpha, waitTime)

  void Done();
  void FadeIn() { fade(startAlpha, 1); }
  void FadeOut() { fade(1, startAlpha); }
  void SetOff();
  bool isLeaving() const { return isDone; }
  OPERATIONS(Done, FadeIn, FadeOut, SetOff)

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;
  void onFrame() override;

 private:
  void fade(float from, float to);
  engine::Sequence glow(float from, float to);

  engine::Ref<engine::CanvasGroup> cg;
  engine::Ref<engine::Graphic> Back;
  engine::SequenceHandle coGlow;
  bool isDone = false;
};
