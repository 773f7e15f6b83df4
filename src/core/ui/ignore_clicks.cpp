#include "core/ui/ignore_clicks.h"

#include "engine/scene/clock.h"
#include "engine/scene/world.h"

using namespace engine;

REGISTER(IgnoreClicks)

void IgnoreClicks::ON(const Component& owner, float seconds) {
  const Ref<IgnoreClicks> found = findFirst<IgnoreClicks>(SceneObject::Search::All);
  if (!found) return;
  found->wishes.push_back({&owner.object(), gameClock().gameTime + seconds});
  const GameObject shield = found->object();
  shield->toLastSibling();  // above the popups that are open
  shield->setActive(true);
}

void IgnoreClicks::OFF(const Component& owner) {
  if (const Ref<IgnoreClicks> found = findFirst<IgnoreClicks>())
    std::erase_if(found->wishes, [&](const Wish& wish) { return wish.owner.get() == &owner.object(); });
}

void IgnoreClicks::onFrame() {
  std::erase_if(wishes, [](const Wish& wish) {
    return !wish.owner || !wish.owner->activeInTree() || wish.end <= gameClock().gameTime;
  });
  if (wishes.empty()) object().setActive(false);
}
