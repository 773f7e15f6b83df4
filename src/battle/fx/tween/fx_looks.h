// Tweens that change their owner's look linearly. They do nothing if the owner lacks the component that they change.
#pragma once

#include "core/ui/tween/fx_base.h"
#include "engine/base/math.h"

class FxScale : public FxBase {
  COMPONENT(FxScale, FxBase)

  float _totalTime = 5;  // seconds of game time
  engine::Vec3 _startScale{0}, _endScale{0};
  FIELDS(_totalTime, _startScale, _endScale)

 protected:
  engine::Sequence OnExecute() override;
};

// Changes the opacity of the owner's CanvasGroup.
class FxGlow : public FxBase {
  COMPONENT(FxGlow, FxBase)

  float _totalTime = 0.5f;
  float _startAlpha = 0, _endAlpha = 0;
  FIELDS(_totalTime, _startAlpha, _endAlpha)

 protected:
  engine::Sequence OnExecute() override;
};

namespace Vask {

// Interpolates the angles as numbers, not along the shorter way: from 350 to 10 degrees is nearly a whole turn.
class FxRotate : public FxBase {
  COMPONENT(FxRotate, FxBase)

  float _totalTime = 5;
  engine::Vec3 _startRotate{0}, _endRotate{0};
  FIELDS(_totalTime, _startRotate, _endRotate)

 protected:
  engine::Sequence OnExecute() override;
};

// Changes a camera's field of view, from its current one.
class FxZoom : public FxBase {
  COMPONENT(FxZoom, FxBase)

  float _totalTime = 5;
  float _targetFov = 5;
  FIELDS(_totalTime, _targetFov)

 protected:
  engine::Sequence OnExecute() override;
};

// Fades an image in from black. It is black as soon as the tween is created.
class FxFadeIn : public FxBase {
  COMPONENT(FxFadeIn, FxBase)

  float _totalTime = 2;
  FIELDS(_totalTime)

 protected:
  void Init() override { shade(0); }
  engine::Sequence OnExecute() override;

 private:
  void shade(float light) const;
};

// Fades an image out in real time. The tween itself lasts `_totalTime` seconds of game time.
class FxFadeOut : public FxBase {
  COMPONENT(FxFadeOut, FxBase)

  float _totalTime = 2;
  FIELDS(_totalTime)

 protected:
  engine::Sequence OnExecute() override;
};

}  // namespace Vask
