#include "core/ui/popup.h"

#include <algorithm>

#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(Popup)
REGISTER(PopupManager)

void Popup::onEnabled() {
  manager = PopupManager::Instance();
  manager->Add(this);
}

void Popup::onDisabled() {
  if (manager) manager->Remove(this);
}

void Popup::Close() {
  if (CloseEvent.empty() && !CloseAction) return object().setActive(false);
  callAll(CloseEvent);
  if (CloseAction) CloseAction();
}

bool PopupManager::ClosePopup() {
  const auto last = std::find_if(popupList.rbegin(), popupList.rend(),
                                 [](const Ref<Popup>& popup) { return popup && popup->object().active(); });
  if (last == popupList.rend()) return false;
  const Ref<Popup> popup = *last;  // closing it changes the list
  popup->Close();
  return true;
}
