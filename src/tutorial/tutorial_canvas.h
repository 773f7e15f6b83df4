// The overlay that shows a step of a tutorial: it darkens the screen except what the step is about, with a line of text
// and a button to skip. It takes all presses; the right one completes the step.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

namespace engine {
class Spotlight;
}
class TalkEvent;
class TutorialScript;

class TutorialCanvas : public engine::Component {
  COMPONENT(TutorialCanvas, engine::Component)

  static constexpr float hidePlayTime = 0.5f;  // seconds

  void open(const TutorialScript& step);  // prepares for the step, and cancels all pending actions of the last one
  void setTutorial(const TutorialScript& step, const std::vector<std::string>& paramList);
  void darken();
  void clearUI();
  void clearFocusUI();  // keeps the screen dark
  void HideEffect();
  void stepAside();  // uncovers the game, but still blocks presses
  void close(bool immediately);
  bool isOpen() const { return state != State::Closed; }
  void complete();  // ends the step, because the player has done what it asks for

  void clickCanvas();
  void clickLight();
  void OnClickSkipButton();
  OPERATIONS(clickCanvas, clickLight, OnClickSkipButton)

  engine::Ref<engine::Spotlight> DarkPanel;
  GameObject FocusArea, ClickPoint;       // receive presses: anywhere, or on the lit part
  GameObject AlphaPanel, AlphaRectPanel;  // the round and the rectangular hole in the dark
  GameObject ClickPointEffect, ClickRectEffect, FocusAreaEffect, FocusRectAreaEffect;
  GameObject tutorial_stage_story, SkipButtion;
  engine::Ref<TalkEvent> talkevent;
  FIELDS(DarkPanel, FocusArea, ClickPoint, AlphaPanel, AlphaRectPanel, ClickPointEffect, ClickRectEffect,
         FocusAreaEffect, FocusRectAreaEffect, tutorial_stage_story, SkipButtion, talkevent)

  void onCreated() override;
  void onFrame() override;

 private:
  enum class State { Closed, Starting, Waiting, Complete };

  void arrange(const TutorialScript& step);  // places everything for the present size of the screen
  void light(const TutorialScript& step, engine::Rect lit);
  void keepClearOf(engine::Rect lit, bool isSpeakerRight);
  void StartTalkEvent(const TutorialScript& step, const std::vector<std::string>& paramList);
  void ShowSkipButton();
  void SetIsPlay();
  void enter(State next);
  void hide();

  State state = State::Closed;
  float startTime = 0;     // seconds since that state began
  engine::Vec2 screen{0};  // size of the screen that the step was arranged for
};
