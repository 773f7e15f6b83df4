// Sees to it that a phone lets the game keep its files: explains, asks, and after a no offers to ask again or to quit.
#pragma once

#include "core/base/game_object.h"
#include "engine/device/device.h"

class PermissionCheck : public engine::Component {
  COMPONENT(PermissionCheck, engine::Component)

  GameObject popup;                    // says why
  GameObject permissionQuestionPopup;  // after a refusal
  FIELDS(popup, permissionQuestionPopup)

  bool permissionCheckComplete = false;

  void Init();  // looks once, however often it is called
  void CheckPermissions();
  void ClickRequestPermissions();
  void OnClickRequest();
  void OnClickQuit();
  OPERATIONS(CheckPermissions, ClickRequestPermissions, OnClickRequest, OnClickQuit)

 private:
  void RequestPermissions();
  void takeAnswer(const engine::Device::Permissions& refused);

  engine::Device::Permissions deninedPermissions;  // as the last check found them
};
