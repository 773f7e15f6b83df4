// A panel over the whole screen that fades in when it is activated; its first child darkens what is behind it. `Done`
// fades it out. With a waiting time it also does so by itself, or at the next touch. The template "Window" has one.
#pragma once

#include "core/base/game_object.h"
#include "engine/scene/binding.h"

class VariableScreen : public engine::Component {
  COMPONENT(VariableScreen, engine::Component)

  float _totalTime = 0.4f;    // duration of a fade, in seconds of real time
  float backMaxAlpha = 0.7f;  // alpha of the dark background
  float startAlpha = 0;       // alpha before fading in and after fading out
  float waitTime = 0;         // seconds until it fades out by itself; 0: never
  bool isShielded = false;    // whether presses are ignored while it fades out; else they reach what is behind it
  engine::Bindings gone;      // called when it has faded out, before it is hidden
  FIELDS(_totalTime, backMaxAlpha, startAlpha, waitTime, isShielded, gone)

  // Activates the panel, also if it is still fading out.
  void Show();
  void Done();
  void FadeIn() { fade(1); }
  void FadeOut() { fade(startAlpha); }
  void SetOff();
  bool isLeaving() const { return isDone; }
  OPERATIONS(Show, Done, FadeIn, FadeOut, SetOff)

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;
  void onFrame() override;

 private:
  void fade(float to);
  engine::Sequence glow(float to);

  engine::Ref<engine::CanvasGroup> cg;
  engine::Ref<engine::Graphic> Back;
  engine::SequenceHandle coGlow;
  bool isDone = false;
};
