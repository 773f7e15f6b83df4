// Asks for the permission to store files on a phone: explains the reason, asks, and after a refusal offers to ask again
// or to quit.
#pragma once

#include "core/base/game_object.h"
#include "engine/device/device.h"

class PermissionCheck : public engine::Component {
  COMPONENT(PermissionCheck, engine::Component)

  GameObject popup;                    // explains the reason
  GameObject permissionQuestionPopup;  // shown after a refusal
  FIELDS(popup, permissionQuestionPopup)

  bool permissionCheckComplete = false;

  void Init();  // checks only once, even if it is called again
  void CheckPermissions();
  void ClickRequestPermissions();
  void OnClickRequest();
  void OnClickQuit();
  OPERATIONS(CheckPermissions, ClickRequestPermissions, OnClickRequest, OnClickQuit)

 private:
  void RequestPermissions();
  void takeAnswer(const engine::Device::Permissions& refused);

  engine::Device::Permissions deninedPermissions;  // result of the last check
};
