#include "core/base/game_object.h"
#include "engine/device/input.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/press.h"
#include "engine/ui/text_input.h"

using namespace engine;

namespace {

// Lets Enter and Space press the button that it stands beside, or the bright one of the box that it stands on. As with
// the mouse, nothing happens while something covers it. A field that is written in has the keys for itself.
class EnterKey : public Component {
  LOCAL_COMPONENT(EnterKey, Component)

  // A key that is still down belongs to what was there before.
  void onEnabled() override { isHeld = true; }

  void onFrame() override {
    const bool wasHeld = std::exchange(isHeld, input().held(Key::Enter) || input().held(Key::Space));
    if (wasHeld || !isHeld || isWriting()) return;
    if (const Ref<Button> chosen = button()) static_cast<void>(press(chosen->object()));
  }

 private:
  static bool isWriting() {
    const Ref<TextInput> field = as<TextInput>(selectedControl());
    return field && field->isUsable();
  }

  Ref<Button> button() const {
    if (const Ref<Button> own = object().get<Button>()) return own;
    for (const Ref<Button>& each : object().getAllInChildren<Button>(SceneObject::Search::ActiveOnly))
      if (each->isUsable() && each->box() == &theme().box("next")) return each;
    return nullptr;
  }

  bool isHeld = true;
};

}  // namespace
