// The buttons at the upper right of the battle screen. Pausing is its own business; what leaving and repeating mean,
// the kind of battle says by listening.
#pragma once

#include "core/base/game_object.h"
#include "engine/base/event.h"

class BattleMenu : public engine::Component {
  COMPONENT(BattleMenu, engine::Component)

  engine::Event<> ChangeCameraEvent, RetryEvent, AutoRetryEvent, QuestionExitEvent, ExitEvent;
  bool IsLockPauseButton = false;  // a pause is about to begin
  GameObject FriendsChat;  // where friends fight along: what the speech bubble opens, on the way to the world chat

  void Init();                  // once the battle has its factory
  void SetCameraButtonImage();  // the other one of the two

  void ClickCameraButton();  // and says what it has done
  void ClickChattingButton();
  void ClickSetupButton();
  void ClickPauseButton();  // or goes on
  void ClickBatterySavingButton();
  void ClickInteractionButton();
  void ClickExitButton() { ExitEvent(); }
  void ClickQuestionExitButton() { QuestionExitEvent(); }
  void ClickRetryButton() { RetryEvent(); }
  void PlayAutoRetry() { AutoRetryEvent(); }
  OPERATIONS(ClickCameraButton, ClickBatterySavingButton, ClickChattingButton, ClickSetupButton, ClickInteractionButton)

  engine::Ref<engine::Image> CameraButton;
  engine::Ref<engine::Sprite> camera_01, camera_02;  // free, fixed
  GameObject TimeStopPanel;                          // the options
  engine::Ref<engine::Button> InteractionButton;
  engine::Ref<engine::Button> Battery;
  GameObject ChattingAlramPanel;
  engine::Ref<engine::Text> CameraHint;
  FIELDS(CameraButton, camera_01, camera_02, TimeStopPanel, InteractionButton, Battery, ChattingAlramPanel, CameraHint)

  void onFrame() override;

 private:
  void timeStop();
  void hideCameraHint();

  bool isCameraFix = false;  // what the button shows
};
