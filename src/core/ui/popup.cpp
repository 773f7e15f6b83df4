#include "core/ui/popup.h"

#include <algorithm>
#include <utility>

#include "core/base/interruptions.h"
#include "core/ui/layer_canvas.h"
#include "core/ui/variable_screen.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

using namespace engine;

REGISTER(Popup)
REGISTER(PopupManager)

namespace {

[[maybe_unused]] const int telling =
    registerMoment(Moment::Window, [] { return PopupManager::Instance()->isAnyOpen(); });

// The popup's position in drawing order: its canvas' order, then its place on the canvas.
std::pair<int, int> heightOf(const Popup& popup) {
  std::pair<int, int> height;
  const SceneObject* part = nullptr;
  for (const SceneObject* at = &popup.object(); at; part = std::exchange(at, at->parent().get()))
    if (const Ref<Canvas> canvas = at->get<Canvas>()) height = {canvas->order(), part ? part->siblingIndex() : 0};
  return height;
}

}  // namespace

void Popup::onEnabled() {
  manager = PopupManager::Instance();
  manager->Add(this);
}

void Popup::onDisabled() {
  if (manager) manager->Remove(this);
}

void Popup::Close() {
  callAll(CloseEvent);
  if (CloseAction) CloseAction();
  if (!CloseEvent.empty() || CloseAction) return;
  if (const Ref<VariableScreen> screen = object().get<VariableScreen>()) return screen->Done();
  object().setActive(false);
}

// False also while the popup fades out, and while its layer is hidden, e.g. the battle's options during a chain attack.
bool Popup::isInSight() const {
  const Ref<VariableScreen> screen = object().get<VariableScreen>();
  const Ref<LayerCanvas> layer = object().getInParents<LayerCanvas>();
  return object().active() && !(screen && screen->isLeaving()) && !(layer && layer->isHidden());
}

bool PopupManager::ClosePopup() {
  Ref<Popup> above;
  for (const Ref<Popup>& popup : popupList)
    if (popup && popup->isInSight() && (!above || heightOf(*popup) >= heightOf(*above))) above = popup;
  if (!above) return false;
  above->Close();
  return true;
}

bool PopupManager::isAnyOpen() const {
  return std::ranges::any_of(popupList, [](const Ref<Popup>& popup) { return popup && popup->isInSight(); });
}
