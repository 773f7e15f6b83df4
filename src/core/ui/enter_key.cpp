#include "core/ui/enter_key.h"

#include <utility>

#include "core/ui/popup.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/press.h"
#include "engine/ui/text_input.h"

using namespace engine;

REGISTER(EnterKey)
REGISTER(KeepsKeys)

namespace {

constexpr double doublePressTime = 0.4;  // longest time between the presses of a double press, in seconds

bool isWriting() {
  const Ref<TextInput> field = as<TextInput>(selectedControl());
  return field && field->isUsable();
}

bool isTouchable(const Button& button) {
  const SceneObject& object = button.object();
  const Ref<SceneObject> there = elementAt(Vec2(object.toWorld(Vec3(button.rectangle().area().center(), 0))));
  return there && there->isWithin(object);
}

// The buttons that the keys can press now.
struct Front {
  std::vector<Ref<Button>> bright;
  Ref<Button> marked;
  const SceneObject* box = nullptr;  // the popup that they belong to; nullptr for a screen
};

bool beginsBox(const SceneObject& object) {
  const Ref<Popup> popup = object.get<Popup>();
  return (popup && popup->isEnabled() && popup->isInSight()) || object.get<KeepsKeys>();
}

// Finds the buttons of the topmost popup or screen. Visits objects in drawing order, so that each popup discards the
// buttons below it. A bright button discards a marked one (`EnterKey`) even while it is disabled, so that a second
// press doesn't go elsewhere.
Front whatIsInFront() {
  Front front;
  for (const Ref<Canvas>& canvas : canvasesInOrder())
    canvas->object().visit(SceneObject::Search::ActiveOnly, [&](const SceneObject& object) {
      if (beginsBox(object)) front = {.box = &object};
      const Ref<Button> button = object.get<Button>();
      if (!button || !button->isEnabled()) return false;
      if (object.get<EnterKey>()) front.marked = button;
      if (button->box() != &theme().box("next") || !isTouchable(*button)) return false;
      front.marked = {};
      if (button->isUsable()) front.bright.push_back(button);
      return false;
    });
  return front;
}

Ref<Button> buttonFor(const Front& front, bool isEnter) {
  if (front.bright.empty()) return front.marked;
  if (front.bright.size() > 1) return nullptr;
  const Ref<Button> only = front.bright.front();
  const bool isInBox = front.box && only->object().isWithin(*front.box);
  return isEnter || (isInBox && !front.box->getInChildren<TextInput>(SceneObject::Search::ActiveOnly)) ? only : nullptr;
}

}  // namespace

void EnterPresses::handleKeys() {
  // The key that is pressed now may just have ended the input.
  const bool hadField = std::exchange(wasWriting, isWriting());
  const bool wasHeld = std::exchange(isHeld, input().held(Key::Enter) || input().held(Key::Space));
  // A press would interrupt a drag with the mouse.
  if (wasHeld || !isHeld || input().pointerHeld()) return;
  const Front front = wasWriting || hadField ? Front() : whatIsInFront();
  const Ref<Button> button = buttonFor(front, input().held(Key::Enter));
  const double now = gameClock().realTime;
  const bool isDoublePress = now - pressedTime < doublePressTime;
  if (isDoublePress && !front.bright.empty() && button != pressed) return;
  pressedTime = now;
  pressed = button;
  if (button) static_cast<void>(press(button->object()));
}
