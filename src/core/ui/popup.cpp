#include "core/ui/popup.h"

#include <utility>

#include "core/ui/layer_canvas.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(Popup)
REGISTER(PopupManager)

namespace {

// The canvas, and the place among what stands on it.
std::pair<int, int> heightOf(const Popup& popup) {
  std::pair<int, int> height;
  const SceneObject* part = nullptr;
  for (const SceneObject* at = &popup.object(); at; part = std::exchange(at, at->parent().get()))
    if (const Ref<Canvas> canvas = at->get<Canvas>()) height = {canvas->order(), part ? part->siblingIndex() : 0};
  return height;
}

// A chain attack hides the battle's options, for one.
bool isInSight(const Popup& popup) {
  const Ref<LayerCanvas> layer = popup.object().getInParents<LayerCanvas>();
  return popup.object().active() && !(layer && layer->isHidden());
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
  if (CloseEvent.empty() && !CloseAction) return object().setActive(false);
  callAll(CloseEvent);
  if (CloseAction) CloseAction();
}

bool PopupManager::ClosePopup() {
  Ref<Popup> above;
  for (const Ref<Popup>& popup : popupList)
    if (popup && isInSight(*popup) && (!above || heightOf(*popup) >= heightOf(*above))) above = popup;
  if (!above) return false;
  above->Close();
  return true;
}
