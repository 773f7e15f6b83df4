// The sheet over the screen on which a step of a tutorial is shown: dark but for what the step is about, with its line
// and a button to skip. It takes every touch, and makes one of them the step's completion.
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

  void open();  // for the next step: nothing that the last one left waiting happens any more
  void setTutorial(const TutorialScript& step, const std::vector<std::string>& paramList);
  void clearUI();
  void clearFocusUI();  // the dark stays
  void HideEffect();
  void stepAside();  // nothing covers the game, which still can't be touched
  void close(bool immediately);
  bool isOpen() const { return state != State::Closed; }

  void clickCanvas();
  void clickLight();
  void OnClickSkipButton();
  OPERATIONS(clickCanvas, clickLight, OnClickSkipButton)

  engine::Ref<engine::Spotlight> DarkPanel;
  GameObject FocusArea, ClickPoint;       // take the touch: anywhere, or on what is lit
  GameObject AlphaPanel, AlphaRectPanel;  // the holes in the dark
  GameObject ClickPointEffect, ClickRectEffect, FocusAreaEffect, FocusRectAreaEffect;
  GameObject tutorial_stage_story, SkipButtion;
  engine::Ref<TalkEvent> talkevent;
  FIELDS(DarkPanel, FocusArea, ClickPoint, AlphaPanel, AlphaRectPanel, ClickPointEffect, ClickRectEffect,
         FocusAreaEffect, FocusRectAreaEffect, tutorial_stage_story, SkipButtion, talkevent)

  void onCreated() override;
  void onFrame() override;

 private:
  enum class State { Closed, Starting, Waiting, Complete };

  void arrange(const TutorialScript& step);  // on the screen as it is
  void light(const TutorialScript& step);
  void keepClearOf(engine::Rect lit);
  void StartTalkEvent(const TutorialScript& step, const std::vector<std::string>& paramList);
  void ShowSkipButton();
  void SetIsPlay();
  void enter(State next);
  void hide();

  State state = State::Closed;
  float startTime = 0;     // seconds in that state
  engine::Vec2 screen{0};  // for which the step was placed
};
