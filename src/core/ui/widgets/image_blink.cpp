#include "core/ui/widgets/image_blink.h"

#include <algorithm>

#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"

using namespace engine;

REGISTER(ImageBlink)

void ImageBlink::onCreated() { Delay = std::max(Delay, 0.1f); }

Ref<Graphic> ImageBlink::targetImage() const { return object().get<Graphic>(); }

void ImageBlink::StartBlinking() {
  stopAll();
  Starting = start(blink()).running();
}

void ImageBlink::StopBlinking() {
  Starting = false;
  stopAll();
  targetImage()->setAlpha(1);
}

Sequence ImageBlink::blink() {
  for (;;) {
    targetImage()->setAlpha(targetImage()->color().a == 0 ? 1 : 0);
    co_await seconds(Delay);
  }
}
