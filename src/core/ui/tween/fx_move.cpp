#include "core/ui/tween/fx_move.h"

#include "core/base/mathfx.h"
#include "engine/ui/rectangle.h"

using namespace engine;

REGISTER(FxMove)
REGISTER(FxAccMove)
REGISTER(Vask::FxMoveWithTransform)
REGISTER(Vask::FxBound)

std::optional<Vec3> placeOf(const GameObject& owner, bool is2D) {
  if (!owner || (is2D && !owner->rectangle())) return {};
  return is2D ? Vec3(owner->rectangle()->anchoredPosition(), 0) : owner->position();
}

void setPlace(const GameObject& owner, bool is2D, Vec3 place) {
  if (!owner) return;
  if (!is2D)
    owner->setPosition(place);
  else if (owner->rectangle())
    owner->rectangle()->setAnchoredPosition(Vec2(place));
}

Sequence FxMove::Move(Vec3 startPos, Vec3 endPos, float totalTime, GameObject owner, bool is2D) {
  return over(totalTime,
              [=](float share) { setPlace(owner, is2D, share < 1 ? lerp(startPos, endPos, share) : endPos); });
}

Sequence FxAccMove::OnExecute() {
  return over(_totalTime, [this](float share) {
    setPlace(_owner, _is2D, share < 1 ? lerp(_startPos, _endPos, share * share) : _endPos);
  });
}

Sequence Vask::FxMoveWithTransform::OnExecute() {
  if (!_startMarker || !_endMarker) return {};
  return FxMove::Move(_startMarker->position(), _endMarker->position(), _totalTime, _owner, _is2D);
}

Sequence Vask::FxBound::OnExecute() {
  const std::optional<Vec3> origin = placeOf(_owner, true);
  if (!origin || _totalTime <= 0) return {};
  return over(_totalTime, [this, origin](float share) {
    const float height = Mathfx::Bound(float(_frequency) / _totalTime, share * _totalTime, _dampingValue, _force);
    setPlace(_owner, true, *origin + axis::up * height);
  });
}
