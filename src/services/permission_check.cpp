/*
 * Leads the player through granting the storage permissions. CheckPermissions stores what is
 * missing and shows the first popup if there is anything; its button closes it and asks the device
 * after a short delay. The answer arrives in takeAnswer, which either completes the check or opens
 * the second popup, whose buttons ask again or quit.
 */
#include "services/permission_check.h"

#include <algorithm>

#include "core/sound/sound_manager.h"
#include "core/ui/variable_screen.h"
#include "engine/app/app.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(PermissionCheck)

namespace {

const Device::Permissions permissions{"android.permission.WRITE_EXTERNAL_STORAGE",
                                      "android.permission.READ_EXTERNAL_STORAGE"};
constexpr float requestDelay = 1;  // seconds between our button and the device's own question

}  // namespace

void PermissionCheck::Init() {
  // A list that isn't empty means that an earlier check has already opened the popup, so it isn't
  // opened twice.
  if (!permissionCheckComplete && deninedPermissions.empty()) CheckPermissions();
}

void PermissionCheck::CheckPermissions() {
  deninedPermissions = device().missingPermissions(permissions);
  permissionCheckComplete = deninedPermissions.empty();
  popup->setActive(!permissionCheckComplete);
}

void PermissionCheck::ClickRequestPermissions() {
  SoundManager::instance()->PlayUISound(SoundManager::button_normal);
  popup->get<VariableScreen>()->Done();
  after(requestDelay, &PermissionCheck::RequestPermissions);
}

void PermissionCheck::OnClickRequest() {
  permissionQuestionPopup->get<VariableScreen>()->Done();
  after(requestDelay, &PermissionCheck::RequestPermissions);
}

void PermissionCheck::OnClickQuit() { quit(); }

void PermissionCheck::RequestPermissions() {
  // The list is filled by CheckPermissions, so without an earlier check nothing is requested.
  if (deninedPermissions.empty()) return;
  device().requestPermissions(
      deninedPermissions, whileAlive([this](const auto& /*granted*/, const auto& refused) { takeAnswer(refused); }));
}

void PermissionCheck::takeAnswer(const Device::Permissions& refused) {
  if (refused.empty()) permissionCheckComplete = true;
  // Only a refusal of one of our own permissions opens the question.
  if (std::ranges::find_first_of(refused, permissions) != refused.end()) permissionQuestionPopup->setActive(true);
}
