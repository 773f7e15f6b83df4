#include "core/ui/widgets/roulette_text.h"

#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(RouletteText)

namespace {

constexpr int highest = 99'999;
constexpr float digitHeight = 25;
constexpr float rolling = 5, braking = 3.5f;  // units per physics step
// Seconds until the first wheel begins to stop, and between the others.
constexpr float firstStop = 0.4f, nextStop = 0.1f;
constexpr int digitsToRest = 3;  // digits that a wheel still passes when it stops

}  // namespace

void RouletteText::SetText(int num) {
  stopAll();
  stopped = 0;
  int rest = std::clamp(num, 0, highest);
  for (int wheel = 0; wheel < int(Rect.size()); ++wheel, rest /= 10) {
    const bool isUsed = wheel == 0 || rest > 0;
    Rect[std::size_t(wheel)]->setActive(isUsed);
    if (isUsed) start(roll(wheel, rest % 10));
  }
  start(brake());
}

Sequence RouletteText::brake() {
  co_await seconds(firstStop);
  while (++stopped < int(Rect.size())) co_await seconds(nextStop);
}

Sequence RouletteText::roll(int wheel, int digit) {
  const GameObject column = Rect[std::size_t(wheel)];
  int down = 0;
  bool isStopping = false;
  for (;;) {
    if (column->localPosition().y < -digitHeight) {
      const bool beginsToStop = wheel < stopped && !std::exchange(isStopping, true);
      down = (beginsToStop ? digit + 10 - digitsToRest : down + 1) % 10;
      column->child(0)->get<Text>()->setText(std::to_string(down));
      column->child(1)->get<Text>()->setText(std::to_string((down + 1) % 10));
      column->setLocalPosition(Vec3(0));
      if (isStopping && down == digit) co_return;
    }
    column->setLocalPosition(column->localPosition() - axis::up * (isStopping ? braking : rolling));
    co_await nextPhysicsStep();
  }
}
