#include "core/ui/popup.h"

#include <utility>

#include "core/ui/layer_canvas.h"
#include "engine/device/input.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/press.h"
#include "engine/ui/text_input.h"

using namespace engine;

REGISTER(Popup)
REGISTER(PopupManager)
REGISTER(EnterKey)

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

bool isWriting() {
  const Ref<TextInput> field = as<TextInput>(selectedControl());
  return field && field->isUsable();
}

bool isTouchable(const Button& button) {
  const SceneObject& object = button.object();
  const Ref<SceneObject> there = elementAt(Vec2(object.toWorld(Vec3(button.rectangle().area().center(), 0))));
  return there && there->isWithin(object);
}

// In the order in which they are drawn, so that a popup ends what came before it.
Ref<Button> buttonForEnter() {
  std::vector<Ref<Button>> bright;
  Ref<Button> marked;
  for (const Ref<Canvas>& canvas : canvasesInOrder())
    canvas->object().visit(SceneObject::Search::ActiveOnly, [&](const SceneObject& object) {
      if (const Ref<Popup> popup = object.get<Popup>(); popup && popup->isEnabled() && isInSight(*popup)) {
        bright.clear();
        marked = {};
      }
      const Ref<Button> button = object.get<Button>();
      if (!button || !button->isUsable()) return false;
      if (object.get<EnterKey>()) marked = button;
      if (button->box() == &theme().box("next") && isTouchable(*button)) bright.push_back(button);
      return false;
    });
  return bright.empty() ? marked : bright.size() == 1 ? bright.front() : nullptr;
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

void PopupManager::onFrame() {
  const bool hadField = std::exchange(wasWriting, isWriting()) || wasWriting;  // which the key may just have ended
  const bool wasHeld = std::exchange(isHeld, input().held(Key::Enter) || input().held(Key::Space));
  if (wasHeld || !isHeld || hadField) return;
  if (const Ref<Button> button = buttonForEnter()) static_cast<void>(press(button->object()));
}
