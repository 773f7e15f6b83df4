#include "core/ui/ignore_clicks.h"

#include <algorithm>

#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/spotlight.h"

using namespace engine;

REGISTER(IgnoreClicks)

void IgnoreClicks::ON(const Component& owner, float seconds, const GameObject& stage) {
  const Ref<IgnoreClicks> found = findFirst<IgnoreClicks>(SceneObject::Search::All);
  if (!found) return;
  const double now = gameClock().gameTime;
  found->wishes.push_back({&owner.object(), now, now + seconds, stage});
  const GameObject shield = found->object();
  shield->toLastSibling();  // above all open popups
  shield->setActive(true);
  found->showStage();
}

void IgnoreClicks::OFF(const Component& owner) {
  if (const Ref<IgnoreClicks> found = findFirst<IgnoreClicks>())
    std::erase_if(found->wishes, [&](const Wish& wish) { return wish.owner.get() == &owner.object(); });
}

bool IgnoreClicks::isOn() { return bool(findFirst<IgnoreClicks>()); }

bool IgnoreClicks::isDark() {
  const Ref<IgnoreClicks> found = findFirst<IgnoreClicks>();
  return found && found->Dark->object().active();
}

void IgnoreClicks::showStage() {
  const auto last =
      std::ranges::find_if(wishes.rbegin(), wishes.rend(), [](const Wish& wish) { return bool(wish.stage); });
  Dark->object().setActive(last != wishes.rend());
  if (last == wishes.rend()) return;
  Dark->light(last->stage);
  constexpr double fadeTime = 0.2;  // seconds
  const double now = gameClock().gameTime, toEdge = std::min(now - last->begin, last->end - now);
  Dark->object().get<CanvasGroup>()->alpha = float(std::min(toEdge / fadeTime, 1.));
}

void IgnoreClicks::onFrame() {
  std::erase_if(wishes, [](const Wish& wish) {
    return !wish.owner || !wish.owner->activeInTree() || wish.end <= gameClock().gameTime;
  });
  showStage();
  if (wishes.empty()) object().setActive(false);
}
