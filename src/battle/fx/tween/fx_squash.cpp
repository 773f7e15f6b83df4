/*
 * Drives both elements from the position that `placeOf` reads at the start, and does nothing if
 * there is none. The bounce sets position and scale in the same callback, with `squashAt`
 * supplying the extra width for the elapsed seconds.
 */
#include "battle/fx/tween/fx_squash.h"

#include <cmath>

#include "core/ui/tween/fx_move.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(Vask::Fx::UI::FxSSDropBounce)
REGISTER(Vask::Fx::UI::FxSSUpFade)

namespace Vask::Fx::UI {

namespace {

constexpr float rise = 50;  // units of the interface

}  // namespace

Sequence FxSSDropBounce::OnExecute() {
  const std::optional<Vec3> origin = placeOf(_owner, true);
  if (!origin) return {};
  return over(_totalTime, [this, origin, scale = _owner->localScale()](float share) {
    setPlace(_owner, true, *origin + axis::right * (share * _distance));
    const float width = scale.x + squashAt(share * _totalTime);
    // Height is the original area divided by the new width: a 1 by 1 element widened to 1.5
    // becomes 0.67 high.
    if (width != 0) _owner->setLocalScale({width, scale.x * scale.y / width, scale.z});
  });
}

float FxSSDropBounce::squashAt(float elapsed) const {
  // With the defaults the pulses start after 1 / (1 * 4) = 0.25 seconds.
  const float sinceTouch = elapsed - 1 / (_freqPerSec * _squashFreqPerSec);
  if (sinceTouch <= 0) return 0;
  // With the defaults, 0.7 seconds after the touch give 0.5 * 0.2 + 0.4 * 0.7 = 0.38.
  const float decay = _decay * std::fmod(sinceTouch, _freqPerSec / 2) + _masterDecay * sinceTouch;
  return std::abs(std::cos(2 * pi * _squashFreqPerSec * sinceTouch)) * _squashAmplitude / std::exp(decay);
}

Sequence FxSSUpFade::OnExecute() {
  const std::optional<Vec3> origin = placeOf(_owner, true);
  if (!origin) return {};
  return FxMove::Move(*origin, *origin + axis::up * rise, _totalTime, _owner, true);
}

}  // namespace Vask::Fx::UI
