/*
 * Small helpers over the engine's tasks, files, input and transforms. They share no state and need
 * no order of calls.
 */
#include "core/base/engine_extensions.h"

#include <cmath>

#include "core/ui/ignore_clicks.h"
#include "engine/base/files.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text_input.h"

using namespace engine;

void EngineExtensions::playFadeInOut(const Ref<Graphic>& text, float period) {
  text->start([text, period]() -> Sequence {
    for (float time = 0;; time += gameClock().frameTime) {
      // The cosine starts at 1, so the text begins fully visible. With a period of 2, alpha is 1
      // at 0 s, 0.5 at 0.5 s, 0 at 1 s and 1 again at 2 s. The period must not be 0, because it
      // divides the time.
      text->setAlpha((std::cos(2 * pi * time / period) + 1) / 2);
      co_await nextFrame();
    }
  });
}

std::string EngineExtensions::readStreamingFile(const std::string& fileName) {
  return readText(folders().shipped / fileName).value_or("");
}

float EngineExtensions::Distance2D(Vec3 a, Vec3 b) { return distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

bool EngineUtil::isBackKey() {
  // The selected control may be of another kind, so `field` is tested before it is used.
  const Ref<TextInput> field = as<TextInput>(selectedControl());
  const bool isWriting = field && field->isUsable() && !field->text().empty();
  return input().released(Key::Escape) && !isWriting && !IgnoreClicks::isOn();
}

void GameObjectExtensions::ApplyTransform(SceneObject& destination, const SceneObject& source) {
  destination.setLocalPosition(source.localPosition());
  destination.setLocalRotation(source.localRotation());
  destination.setLocalScale(source.localScale());
}
