// Tweens that change at an even pace how their owner looks. One whose owner lacks what it works on does nothing.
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

// The opacity of a CanvasGroup.
class FxGlow : public FxBase {
  COMPONENT(FxGlow, FxBase)

  float _totalTime = 0.5f;
  float _startAlpha = 0, _endAlpha = 0;
  FIELDS(_totalTime, _startAlpha, _endAlpha)

 protected:
  engine::Sequence OnExecute() override;
};

namespace Vask {

// Goes by the numbers, not by the shorter way: from 350 to 10 degrees is nearly a whole turn.
class FxRotate : public FxBase {
  COMPONENT(FxRotate, FxBase)

  float _totalTime = 5;
  engine::Vec3 _startRotate{0}, _endRotate{0};
  FIELDS(_totalTime, _startRotate, _endRotate)

 protected:
  engine::Sequence OnExecute() override;
};

// A camera's field of view, from where it is.
class FxZoom : public FxBase {
  COMPONENT(FxZoom, FxBase)

  float _totalTime = 5;
  float _targetFov = 5;
  FIELDS(_totalTime, _targetFov)

 protected:
  engine::Sequence OnExecute() override;
};

// An image, black from its creation on, comes to its colours.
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

// An image fades in real time; the run lasts as many seconds of game time.
class FxFadeOut : public FxBase {
  COMPONENT(FxFadeOut, FxBase)

  float _totalTime = 2;
  FIELDS(_totalTime)

 protected:
  engine::Sequence OnExecute() override;
};

}  // namespace Vask
