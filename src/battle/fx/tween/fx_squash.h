// Tweens that move small elements of the interface, such as numbers.
#pragma once

#include "core/ui/tween/fx_base.h"

namespace Vask::Fx::UI {

// Slides the element to the right. After a short delay it begins to pulse: it gets wider and lower at a constant area.
class FxSSDropBounce : public FxBase {
  COMPONENT(FxSSDropBounce, FxBase)

  float _freqPerSec = 1;      // half of this is the period, in seconds, after which `_decay` starts again
  float _decay = 0.5f;        // of the pulses, within that period
  float _masterDecay = 0.4f;  // of the pulses, over the whole time
  float _squashFreqPerSec = 4;
  float _squashAmplitude = 1;
  float _distance = 5;
  float _totalTime = 2;
  FIELDS(_freqPerSec, _decay, _masterDecay, _squashFreqPerSec, _squashAmplitude, _distance, _totalTime)

 protected:
  engine::Sequence OnExecute() override;

 private:
  float squashAt(float elapsed) const;
};

// Moves the element up a little.
class FxSSUpFade : public FxBase {
  COMPONENT(FxSSUpFade, FxBase)

  float _totalTime = 1;
  FIELDS(_totalTime)

 protected:
  engine::Sequence OnExecute() override;
};

}  // namespace Vask::Fx::UI
