// The sheet over the screen on which a step of a tutorial is shown. So far it only speaks: it lights nothing, a touch
// anywhere completes a step, and a step without words passes by itself.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class TalkEvent;
class TutorialScript;

class TutorialCanvas : public engine::Component {
  COMPONENT(TutorialCanvas, engine::Component)

  void open();  // for the next step: nothing that the last one left waiting happens any more
  void setTutorial(const TutorialScript& step, const std::vector<std::string>& paramList);
  void close(bool immediately);

  void clickCanvas();
  void OnClickSkipButton();
  OPERATIONS(OnClickSkipButton)

  engine::Ref<TalkEvent> talkevent;
  GameObject SkipButtion;
  FIELDS(talkevent, SkipButtion)

  void onCreated() override;
  void onPointerClick(const engine::PointerEvent&) override { clickCanvas(); }

 private:
  void StartTalkEvent(const TutorialScript& step, const std::vector<std::string>& paramList);
  void ShowSkipButton();
  void passSilentStep();
  void takeNoMoreTouches();
  void hide();

  bool isComplete = true;  // no step waits for the player
};
