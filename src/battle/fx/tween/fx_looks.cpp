/*
 * Apart from FxFadeOut, each tween here gives `over` a callback that turns the elapsed share of
 * the time into a value and writes it to the owner. FxGlow and FxZoom look their component up
 * first and return an empty sequence without it. FxFadeOut starts the image's own fade and waits
 * beside it.
 */
#include "battle/fx/tween/fx_looks.h"

#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(FxScale)
REGISTER(FxGlow)
REGISTER(Vask::FxRotate)
REGISTER(Vask::FxZoom)
REGISTER(Vask::FxFadeIn)
REGISTER(Vask::FxFadeOut)

namespace {

// Interpolates linearly, and returns exactly `to` in the end.
template <class Value>
Value between(Value from, Value to, float share) {
  return share < 1 ? lerp(from, to, share) : to;
}

}  // namespace

Sequence FxScale::OnExecute() {
  return over(_totalTime, [this](float share) { _owner->setLocalScale(between(_startScale, _endScale, share)); });
}

Sequence FxGlow::OnExecute() {
  const Ref<CanvasGroup> group = _owner->get<CanvasGroup>();
  if (!group) return {};
  return over(_totalTime, [this, group](float share) { group->alpha = between(_startAlpha, _endAlpha, share); });
}

namespace Vask {

Sequence FxRotate::OnExecute() {
  return over(_totalTime,
              [this](float share) { _owner->setLocalRotation(fromEuler(between(_startRotate, _endRotate, share))); });
}

Sequence FxZoom::OnExecute() {
  const Ref<Camera> camera = _owner->get<Camera>();
  if (!camera) return {};
  // Captures the starting angle once. Reading it in the callback would blend from a value that
  // earlier steps had already changed.
  return over(_totalTime, [this, camera, from = camera->fieldOfView](float share) {
    camera->fieldOfView = between(from, _targetFov, share);
  });
}

Sequence FxFadeIn::OnExecute() {
  return over(_totalTime, [this](float share) { shade(share); });
}

void FxFadeIn::shade(float light) const {
  if (const Ref<Image> image = _owner->get<Image>()) image->setColor({light, light, light, 1});
}

Sequence FxFadeOut::OnExecute() {
  const Ref<Image> image = _owner->get<Image>();
  if (!image) co_return;
  // Makes the fade start opaque even if an earlier run left the image transparent.
  image->setAlpha(1);
  image->fade(0, _totalTime, TimeKind::Real);
  co_await seconds(_totalTime);
  image->setAlpha(0);
}

}  // namespace Vask
