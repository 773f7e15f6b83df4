#include "core/ui/widgets/button_effector.h"

#include "core/sound/sound_manager.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"

using namespace engine;

REGISTER(ButtonEffector)

namespace {

constexpr int dipFrames = 5;  // frames for shrinking, and again for growing back
constexpr float dipStep = 0.05f;

}  // namespace

void ButtonEffector::AddListener() {
  removeListener();
  if (const Ref<Button> button = object().get<Button>()) button->clicked.add(this, &ButtonEffector::play);
  if (const Ref<Toggle> toggle = object().get<Toggle>()) toggle->changed.add(this, &ButtonEffector::toggled);
}

void ButtonEffector::removeListener() {
  if (const Ref<Button> button = object().get<Button>()) button->clicked.remove(this, &ButtonEffector::play);
  if (const Ref<Toggle> toggle = object().get<Toggle>()) toggle->changed.remove(this, &ButtonEffector::toggled);
}

void ButtonEffector::onDisabled() {
  stopAll();
  if (dips()) object().setLocalScale(Vec3(1));
  removeListener();
}

// In a toggle group only the toggle that is switched on plays its effect.
void ButtonEffector::toggled(bool on) {
  if (on || !object().getInParents<ToggleGroup>()) play();
}

// ClickEffect NORMAL needs no sound here: SoundManager plays one for every control.
void ButtonEffector::play() {
  if (const Ref<SoundManager> sounds = SoundManager::instance();
      sounds && (ClickEffect == HERO || ClickEffect == TOUCH))
    sounds->PlayUISound(ClickEffect == HERO ? SoundManager::button_hero : SoundManager::button_touch);
  if (!dips()) return;
  stopAll();
  start(dip());
}

Sequence ButtonEffector::dip() {
  for (int frame = 1; frame <= 2 * dipFrames; ++frame) {
    const float size = 1 - dipStep * float(std::min(frame, 2 * dipFrames - frame));
    object().setLocalScale({size, size, 1});
    co_await nextFrame();
  }
}
