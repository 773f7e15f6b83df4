// The buttons in the upper corners of the battle screen: chat and power saving at the left, the others at the right.
// Pausing is handled here. Each kind of battle listens to the events to handle leaving and repeating.
#pragma once

#include "core/base/game_object.h"
#include "engine/base/event.h"

class BattleMenu : public engine::Component {
  COMPONENT(BattleMenu, engine::Component)

  engine::Event<> ChangeCameraEvent, RetryEvent, AutoRetryEvent, QuestionExitEvent, ExitEvent;
  bool IsLockPauseButton = false;  // true while a pause is about to begin

  void Init();                  // called once the battle has its factory
  void SetCameraButtonImage();  // switches to the other image

  void ClickCameraButton() { ChangeCameraEvent(); }
  void ClickChattingButton();
  void ClickSetupButton();
  void ClickPauseButton();  // pauses or resumes
  void ClickBatterySavingButton();
  void ClickInteractionButton();
  void ClickExitButton() { ExitEvent(); }
  void ClickQuestionExitButton() { QuestionExitEvent(); }
  void ClickRetryButton() { RetryEvent(); }
  void PlayAutoRetry() { AutoRetryEvent(); }
  OPERATIONS(ClickCameraButton, ClickBatterySavingButton, ClickChattingButton, ClickSetupButton, ClickInteractionButton)

  engine::Ref<engine::Image> CameraButton;
  engine::Ref<engine::Sprite> camera_01, camera_02;  // icons for a free and a fixed camera
  GameObject TimeStopPanel;                          // the options panel
  engine::Ref<engine::Button> InteractionButton;
  GameObject ChattingAlramPanel;
  FIELDS(CameraButton, camera_01, camera_02, TimeStopPanel, InteractionButton, ChattingAlramPanel)

 private:
  void timeStop();

  bool isCameraFix = false;  // what the button shows
};
