#include "app/start/bi_swipe.h"

#include "app/start/patch_scene_prefab.h"
#include "engine/device/input.h"

using namespace engine;

REGISTER(BISwipe)

namespace {

constexpr float swipeLength = 200;  // pixels; shorter movements are no swipe

}  // namespace

void BISwipe::onFrame() {
  if (input().pointerHeld()) {
    if (input().pointerWentDown()) startX = input().pointer().x;
    if (startX) dragDistance = input().pointer().x - *startX;
    return;
  }
  if (dragDistance > swipeLength) patchScenePrefab->prev();
  if (dragDistance < -swipeLength) patchScenePrefab->next();
  startX.reset();
  dragDistance = 0;
}
